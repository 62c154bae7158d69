// The built-in library of codes and standards: what each asks for, in our own words, with its clause.
//
// One line a requirement:
//   clause | title | requirement | subject | fluid service | value | unit | where it was read
// Only what was read in a public source with its clause has an address at the end, and shows as checked. All else is
// to be confirmed in the code. The value is the lowest one where it depends on location, temperature or thickness.

/** The day on which the facts were last gone through. */
export const LIBRARY_AS_OF = '2026-12-30'

/** "# name | edition | title | kind | published | note", then the code's requirements. */
export const FACTS = `
# ASME B31.1 | 2024 | Power Piping | Piping | 2024
136.4 | NDE by temperature and pressure | Above 750 °F butt welds over NPS 2 get RT or UT; cooler lines by pressure and thickness, most of them visual only | nde-extent |  |  |  | eng-tips.com/viewthread.cfm?qid=263268
136.4.2 | Visual examination | Every weld is examined visually, whatever other NDE it gets | visual
136.4.2 | Visual limits | No surface cracks; undercut at most 1 mm (1/32 in.) deep | acceptance
136.3.2 | NDE personnel | The employer certifies examiners for each method under its own program | nde-personnel
127.5 | Qualification | Procedures and welders are qualified to ASME Section IX | weld-qual
132 | PWHT of carbon steel | P-No. 1 is exempt at any thickness if preheated to 200 °F above 1 in. and welded in several layers | pwht
137.4.5 | Hydrostatic test pressure | At least 1.5 times design pressure | hydro-factor |  | 1.5 | × design pressure
137.4.5 | Hydrostatic hold | Hold at least 10 minutes before looking for leaks | hydro-hold |  | 10 | minutes
137.5.5 | Pneumatic test pressure | 1.2 to 1.5 times design pressure | pneu-factor |  | 1.2 | × design pressure

# ASME B31.3 | 2024 | Process Piping | Piping | December 2024 | Tables renumbered in 2024; next edition due 2026
341.4.1(b) | Normal service: random RT or UT | At least 5% of girth butt welds, with work of every welder in the sample | nde-extent | Normal | 5 | % | app.aws.org/forum/topic_show.pl?pid=12628
341.4.2 | Category D: visual | Visual examination only | nde-extent | Category D | 0 | %
M341.4(b) | Category M: random RT or UT | At least 20% of girth butt welds | nde-extent | Category M | 20 | % | industrialmonitordirect.com/blogs/knowledgebase/asme-b313-category-m-20-weld-examination-requirements-explained
341.4.3(b) | Severe cyclic: full RT or UT | All girth butt welds and comparable branch welds; socket welds by MT or PT | nde-extent | Severe cyclic | 100 | % | eng-tips.com/viewthread.cfm?qid=292330
K341.4.2 | High pressure: full RT | All butt and branch welds | nde-extent | High pressure | 100 | %
341.4.1(a) | Visual examination | At least 5% of fabrication, each welder represented | visual
341.3.4 | Progressive examination | Each reject calls for two more of the same welder's lot, a reject among them for two more, a further one for the whole lot | progressive |  |  |  | eng-tips.com/threads/asme-b31-3-progressive-sampling.316747
Table 341.3.2 | Weld acceptance | Normal service: incomplete penetration at most 1 mm (1/32 in.) deep and 38 mm (1.5 in.) long | acceptance |  |  |  | eng-tips.com/viewthread.cfm?qid=198296
341.3.3 | Repairs | A repaired weld is examined again by the original method and criteria | repair
342.1 | NDE personnel | Examiners are certified for their method as Section V Article 1 describes | nde-personnel |  |  |  | dnrweblink.state.co.us/DRMSSearch/0/doc/1336347/Page142.aspx
343 | NDE procedures | Every examination follows a written procedure, open to the inspector | procedures |  |  |  | dnrweblink.state.co.us/DRMSSearch/0/doc/1336347/Page142.aspx
340.4 | Owner's inspector | Named by the owner; independent of fabricator, erector and examiner | inspector
328.2 | Qualification | Procedures and welders are qualified to ASME Section IX | weld-qual
Table 331.1.1 | PWHT temperatures | P-No. 1 and 3: 595–650 °C; 4: 650–705 °C; 5A: 675–760 °C; 1 h per 25 mm up to 50 mm | pwht |  |  |  | dnrweblink.state.co.us/DRMSSearch/0/doc/1336347/Page128.aspx
Table 331.1.3 | PWHT exemption | P-No. 1 is exempt if preheated to 95 °C above 25 mm and welded in several layers above 5 mm | pwht |  |  |  | eng-tips.com/viewthread.cfm?qid=427057
331.1.7 | Hardness after PWHT | Where a limit is set: 10% of each furnace batch, all locally treated welds | other |  |  |  | eng-tips.com/viewthread.cfm?qid=270731
345.4.2 | Hydrostatic test pressure | At least 1.5 times design pressure, more for hot service | hydro-factor |  | 1.5 | × design pressure | eng-tips.com/threads/golden-welds-and-pressure-test.332470/post-7685401
345.2.2 | Test hold | At least 10 minutes, and until all joints are examined | hydro-hold |  | 10 | minutes
345.5.4 | Pneumatic test pressure | At least 1.1 times design pressure | pneu-factor |  | 1.1 | × design pressure
345.7 | Category D service test | The owner may accept a leak check in first operation instead | other |  |  |  | qualityinspectionforms.com/qualitycontrol/asme-pressure-testing
345.2.7 | Test record | Date, system, fluid, pressure and the examiner's certification | other |  |  |  | qualityinspectionforms.com/qualitycontrol/asme-pressure-testing
346.3 | Retention | Examination procedures, personnel qualifications and reports are kept 5 years | records-years |  | 5 | years
335.2 | Bolted joints | Gaskets are loaded evenly to the design load | bolting

# ASME B31.4 | 2022 | Pipeline Transportation Systems for Liquids and Slurries | Pipeline | December 2022 | Next edition was due 2025
434.8.5 | Girth weld NDE | At least 10% of each day's girth welds; all of them in populated areas, at crossings and tie-ins | nde-extent | Normal | 10 | %
434.8.3 | Qualification | Procedures and welders are qualified to API 1104 or ASME Section IX | weld-qual
434.8.5 | Weld acceptance | By the limits of API 1104 | acceptance
437.4.1 | Hydrostatic test pressure | At least 1.25 times internal design pressure | hydro-factor |  | 1.25 | × design pressure
437.4.1 | Test hold | At least 4 hours | hydro-hold |  | 240 | minutes

# ASME B31.8 | 2022 | Gas Transmission and Distribution Piping Systems | Pipeline | December 2022 | Next edition was due 2024
826.3(b) | Girth weld NDE | Of each day's butt welds at 20% SMYS or more: 10% in Location Class 1, 15% in 2, 40% in 3, 75% in 4 | nde-extent | Normal | 10 | % | materials-welding.blogspot.com/2010/11/mw8431-radiography-of-pipeline-welds.html
826.3(a) | Visual inspection | Every weld | visual |  |  |  | materials-welding.blogspot.com/2010/11/mw8431-radiography-of-pipeline-welds.html
823.2 | Qualification | Procedures and welders are qualified to API 1104 or ASME Section IX | weld-qual
841.3.2 | Strength test pressure | 1.25 times MAOP in Location Class 2, 1.5 times in 3 and 4 | hydro-factor |  | 1.25 | × design pressure
841.3.2 | Test hold | At least 2 hours | hydro-hold |  | 120 | minutes

# ASME B31.12 | 2023 | Hydrogen Piping and Pipelines | Piping | 2023
GR-3.10 | Hardness | Procedure qualification includes a hardness survey for the listed materials | weld-qual |  |  |  | scribd.com/document/642590870/ASME-B16-5-2020-pdf
IP-10 | Hydrostatic test pressure | At least 1.5 times design pressure for industrial piping | hydro-factor |  | 1.5 | × design pressure
IP-10 | Test hold | At least 10 minutes | hydro-hold |  | 10 | minutes

# ASME Section V | 2025 | BPVC: Nondestructive Examination | NDE | July 2025
T-150 | Written procedures | NDE follows a written procedure | procedures |  |  |  | dnrweblink.state.co.us/DRMSSearch/0/doc/1336347/Page142.aspx
T-120 | Personnel | Examiners are certified under an employer program or a central scheme | nde-personnel
T-282 | Film density | 1.8 (X-ray) or 2.0 (gamma) to 4.0 in the area of interest | other

# ASME Section VIII Div. 1 | 2025 | BPVC: Rules for Construction of Pressure Vessels | Pressure vessels | July 2025
UG-99(b) | Hydrostatic test pressure | At least 1.3 times MAWP, corrected for temperature | hydro-factor |  | 1.3 | × design pressure | industrialmonitordirect.com/blogs/knowledgebase/asme-section-viii-ug-99-hydrostatic-test-pressure-calculations
UG-100 | Pneumatic test pressure | At least 1.1 times MAWP | pneu-factor |  | 1.1 | × design pressure
UW-11 | Full radiography | Among others, long seams of carbon steel over 1 1/4 in. | nde-extent |  |  |  | industrialseparation.com/20180418_nde.html
UW-52 | Spot radiography | A rejected spot calls for two more in the same welder's unit of weld | progressive |  |  |  | its-good-to-be-me.blogspot.com/2015/11/radiograph-and-ip-off-facebook.html
UCS-56 | PWHT | P-No. 1 over 1 1/2 in.; over 1 1/4 in. unless preheated to 200 °F; 1,100 °F minimum | pwht
Appendix 10 | Quality control system | The manufacturer keeps a written system, open to the Authorized Inspector | qms

# ASME Section IX | 2025 | BPVC: Welding, Brazing and Fusing Qualifications | Welding qualification | July 2025
QW-322.1 | Welder continuity | Qualification for a process lapses after 6 months without welding with it | continuity |  | 6 | months | app.aws.org/forum/topic_show.pl?tid=3710
QW-322.2 | Renewal | One test weld with the process, in any material and thickness, renews it | weld-qual |  |  |  | weldinginspections.net/t/welder-performance-notes-asme-ix/149
QW-200.1 | WPS | Covers every essential and nonessential variable of the process | weld-qual |  |  |  | 1library.net/article/welding-procedure-qualifications-overview.zgjmpvvz
QW-200.2 | PQR | Records the test weld; certified; changed only by correction or addendum | weld-qual |  |  |  | 1library.net/article/welding-procedure-qualifications-overview.zgjmpvvz
QW-301.4 | Welder test record | Each welder's test is recorded and certified | weld-qual

# API 1104 | 22nd edition | Welding of Pipelines and Related Facilities | Pipeline | July 2021 | 49 CFR names the edition it accepts
9.3 | Radiographic limits | No cracks but small crater cracks; incomplete fusion at most 25 mm (1 in.) in any 300 mm (12 in.) | acceptance |  |  |  | belajarengineering.blogspot.com/2011/10/api-1104-rt-and-visual-inspection.html
6 | Welder qualification | By test weld; the 20th edition set no six-month limit, 49 CFR does | weld-qual |  |  |  | its-good-to-be-me.blogspot.com/2010/11/
8.4 | NDT personnel | Certified; only Level II or III interprets results | nde-personnel
10 | Repairs | A welder who repairs passes a repair test first | repair |  |  |  | app.aws.org/forum/topic_show.pl?tid=33013
5 | Procedures | Each procedure is proved by destructive tests and recorded | weld-qual

# API 570 | 5th edition | Piping Inspection Code | Inspection | February 2024
6, Table 2 | Inspection intervals | Thickness: Class 1 5 years, Class 2 and 3 10; visual: Class 1 and 2 5 years, Class 3 10 | other |  |  |  | lfweb.sjgov.org/EHD/0/doc/439397/Page21.aspx
8 | Repairs | In-service repairs follow ASME B31.3 | repair |  |  |  | lfweb.sjgov.org/EHD/0/doc/439397/Page21.aspx
7 | Records | Permanent records of every system | other |  |  |  | lfweb.sjgov.org/EHD/0/doc/439397/Page21.aspx

# API 650 | 13th edition | Welded Tanks for Oil Storage | Other | March 2020 | Has addenda
8.1.2 | Shell radiography | Vertical joints: spots up to 25 mm plate, the first within 3 m; full length above | nde-extent |  |  |  | brainscape.com/flashcards/api-650-section-8-methods-of-examining-j-7020816/packs/10963725
8.1.5 | Radiographic acceptance | By UW-51(b) of Section VIII | acceptance |  |  |  | brainscape.com/flashcards/api-650-section-8-methods-of-examining-j-7020816/packs/10963725

# API 653 | 5th edition | Tank Inspection, Repair, Alteration, and Reconstruction | Inspection | November 2014 | Addendum 4 in 2025
6.3.2 | External inspection | By an authorized inspector, at most every 5 years; owner's check monthly | other |  | 5 | years | tankteam.com/comply_653.htm
6.4.2 | Internal inspection | Every 10 to 20 years, by corrosion rate | other

# AWS D1.1 | 2025 | Structural Welding Code: Steel | Structural | 2025 | Has an amendment 1
6.2.3.1 | Welder continuity | Qualification holds unless the process goes unused for over 6 months | continuity |  | 6 | months
8.9 | Visual inspection | All welds | visual
Table 8.1 | Visual acceptance | No cracks; full fusion; undercut at most 1/32 in. (static), 0.01 in. (cyclic, across tension) | acceptance |  |  |  | open-exam-prep.com/study-guides/cwi/aws-d1-1-code-application/d1-1-inspection-acceptance
8.1.4 | Inspector | CWI or SCWI, or an associate under one; the clause lists other bases | inspector
8.14.6 | NDT personnel | Certified on the basis of SNT-TC-1A or CP-189 | nde-personnel
Table 5.8 | Preheat, low-hydrogen process | Common steels: 50 °F over 3/4 in., 150 °F over 1 1/2 in., 225 °F over 2 1/2 in. | lowhyd
7.3.2.1 | Electrode storage | Opened low-hydrogen electrodes stay in ovens at 250 °F or more | lowhyd |  | 250 | °F
Table 7.1 | Electrode exposure | E70XX: at most 4 hours in open air | lowhyd |  | 4 | hours
7.25 | Repairs | Repaired welds are inspected again by the same method | repair

# AWS D1.6 | 2017 | Structural Welding Code: Stainless Steel | Structural | 2017
5 | Prequalified procedures | Allowed for listed alloys within set limits | weld-qual
6 | Welder qualification | Test weld under a WPS, with visual and bend tests | weld-qual
6 | Welder continuity | Lapses after more than 6 months without the process | continuity |  | 6 | months
8 | Visual inspection | All welds; no cracks | visual

# ASNT SNT-TC-1A | 2024 | Personnel Qualification and Certification in NDT | NDE personnel | 2024
5 | Written practice | The employer writes, and its Level III approves, how staff are trained and certified | nde-personnel
8 | Examinations | At least 70% in each, 80% overall | nde-personnel
8.2 | Vision | Near vision is tested every year | nde-personnel
9 | Recertification | At most every 5 years, all levels | nde-personnel |  | 5 | years

# 49 CFR 192 | 2026 | Gas pipelines: minimum federal safety standards | Pipeline | January 2026 | Newer standards named from 10 January 2026
192.225 | Procedures | Qualified to API 1104 or ASME Section IX by destructive tests, and recorded | weld-qual |  |  |  | github.com/AlextheYounga/ecfr
192.227(c) | Welder records | Transmission lines built after 1 July 2021: kept 5 years after construction | records-years |  | 5 | years | github.com/AlextheYounga/ecfr
192.229 | Welder continuity | Process used, and at 20% SMYS or more one weld tested, within 6 months (or twice a year, at most 7 1/2 months apart) | continuity |  | 6 | months | github.com/AlextheYounga/ecfr
192.241 | Inspection and acceptance | Visual by a qualified person; NDT at 20% SMYS or more; limits of API 1104 | acceptance |  |  |  | law.cornell.edu/cfr/text/49/192.241
192.243(d) | Girth weld NDT | Each day: 10% in Class 1, 15% in Class 2; all in Class 3 and 4, at crossings and tie-ins | nde-extent | Normal | 10 | % | federal.elaws.us/cfr/title-49/section-192.243
192.243(b) | NDT procedures and people | Written procedures, trained and qualified persons | procedures |  |  |  | federal.elaws.us/cfr/title-49/section-192.243
192.245 | Repairs | A weld with a crack over 8% of its length is cut out; repairs are inspected | repair |  |  |  | checkoutapi.com/regulations/title49_chapterI-i1_part192_subpartE_section192.245
192.505(c) | Test hold | At least 8 hours at 30% SMYS or more | hydro-hold |  | 480 | minutes | github.com/AlextheYounga/ecfr
192.619(a) | Test factor | New steel lines: 1.25 times MAOP in Class 1 and 2, 1.5 in 3 and 4 | hydro-factor |  | 1.25 | × design pressure | github.com/AlextheYounga/ecfr
192.517 | Test records | Kept for the life of the line; 5 years for tests by 192.509, 511 and 513 | records-years |  | 5 | years | federal.elaws.us/cfr/49-cfr-192.517
192.461(c) | Coating | Inspected just before lowering in; damage repaired | other |  |  |  | github.com/AlextheYounga/ecfr

# 49 CFR 195 | 2026 | Transportation of hazardous liquids by pipeline | Pipeline | January 2026 | As 49 CFR 192
195.214 | Procedures | Qualified to API 1104 or ASME Section IX by destructive tests, and recorded | weld-qual |  |  |  | github.com/AlextheYounga/ecfr
195.222(b) | Welder continuity | Process used and one weld tested within 6 months | continuity |  | 6 | months | github.com/AlextheYounga/ecfr
195.228 | Acceptance | By API 1104; visual inspection backed by NDT | acceptance |  |  |  | github.com/AlextheYounga/ecfr
195.230 | Repairs | A weld with a crack over 8% of its length is cut out; repairs are inspected | repair |  |  |  | github.com/AlextheYounga/ecfr
195.234(d) | Girth weld NDT | 10% of each welder's welds each day; all at tie-ins, near water, roads and people | nde-extent | Normal | 10 | % | github.com/AlextheYounga/ecfr
195.304 | Test factor | 1.25 times maximum operating pressure | hydro-factor |  | 1.25 | × design pressure | federal.elaws.us/cfr/title49.part195.section195.304
195.304 | Test hold | 4 hours, and 4 more at 1.1 times if not watched for leaks | hydro-hold |  | 240 | minutes | federal.elaws.us/cfr/title49.part195.section195.304
195.266 | Construction records | Welds made, tested and rejected: kept for the life of the line | other |  |  |  | lexbuild.dev/ecfr/title-49/chapter-I/part-195/section-195.266
195.310 | Test records | The latest test is kept while the line is in use | other |  |  |  | github.com/AlextheYounga/ecfr
195.561 | Coating | Inspected just before lowering in; damage repaired | other |  |  |  | github.com/AlextheYounga/ecfr

# ASME PCC-1 | 2022 | Pressure Boundary Bolted Flange Joint Assembly | Other | September 2022
Appendix F | Tightening | Star pattern in steps of about 30%, then circular passes until no nut moves | bolting |  |  |  | teadit.com/us/article/alternative-flange-assembly-methods/
3 | Assemblers | Trained and qualified | bolting
5 | Contact surfaces | Flange and bolt surfaces are cleaned and examined first | bolting

# ISO 9001 | 2015 | Quality management systems: requirements | Quality system | September 2015 | Amended 2024; a 2026 edition was expected for autumn 2026, not confirmed
7.1.5 | Measuring equipment | Suitable, maintained, with evidence kept | qms |  |  |  | maxicert.com/iso-9001-clause-7-valid-measurements-organizational-knowledge
7.2 | Competence | Determined, ensured and evidenced | qms
8.7 | Nonconforming output | Identified, controlled and recorded | qms
9.2 | Internal audit | At planned intervals | qms
10.2 | Corrective action | Causes removed, effect reviewed, records kept | qms

# SSPC-PA 2 | 2015 | Conformance to dry coating thickness requirements | Coatings | 2015
8 | Number of readings | Five spots of three readings each per 10 m² (100 ft²) | other
8 | Number of areas | All up to 30 m², three up to 100 m², one more per further 100 m² | other
9 | Thickness | Area averages within range; spots from 80% of the minimum to 120% of the maximum | other

# SSPC-SP 10 | 2007 | Near-white metal blast cleaning (NACE No. 2) | Coatings | 2007
2 | Cleanliness | Stains on at most 5% of each unit area | other |  | 5 | %

# SSPC-SP 6 | 2007 | Commercial blast cleaning (NACE No. 3) | Coatings | 2007
2 | Cleanliness | Stains on at most 33% of each unit area | other |  | 33 | %

# NACE SP0188 | 2024 | Holiday testing of new protective coatings | Coatings | January 2024
1.5 | Holiday test | Wet sponge or spark test; spark voltage suits film thickness and dielectric strength | other |  |  |  | coatingblog.blogspot.com
`
