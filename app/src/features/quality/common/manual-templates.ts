// What a QC manual can start from. {company} and {manager} stand for the names that the manual carries.

interface ManualTemplate {
  /**
   * Names the template itself. It does not reach a manual: newManual takes over only the key and
   * the sections, and gives every manual the usual title.
   */
  label: string
  /** Title, starting text, and the records that show that the section is followed. */
  sections: readonly (readonly [title: string, text: string, evidence: string])[]
}

/**
 * The key is what newManual looks up and stores in the manual; a key that is not here gives a
 * manual with the single section "Scope". Each section is spread into newSection, so the order
 * title, text, evidence must match its parameters. Evidence is one text split at spaces:
 * 'materials suppliers' becomes two entries, and an empty text none. The placeholders stay in the
 * stored text until filledText replaces them, and only these exact spellings are found. A manual
 * gets its own section objects, so a change here reaches new manuals only. manual.test.ts checks
 * the number of sections in each template.
 */
export const MANUAL_TEMPLATES: Readonly<Record<string, ManualTemplate>> = {
  asme: {
    label: 'ASME Section VIII / I — Quality Control System (Appendix 10 / A-300)',
    sections: [
      [
        'Statement of authority and responsibility',
        'The management of {company} gives {manager} the authority and the organizational freedom to identify quality control problems, to recommend and provide solutions, and to stop work until they are resolved. This quality control system applies to all work that is to carry the ASME Certification Mark (Appendix 10, 10-3). A disagreement on quality that cannot be settled is decided by the undersigned manager, never at the cost of Code requirements.',
        '',
      ],
      [
        'Organization',
        'The organization chart shows who manages, designs, buys, builds and inspects, and that quality control reports to management and not to production (10-4). Whoever performs a task of this manual holds the qualification that it requires.',
        'staff',
      ],
      [
        'Drawings, design calculations and specification control',
        'Work is done only to the latest approved drawings, design calculations and specifications (10-5). Engineering approves every change before it is built; superseded copies are withdrawn from the work place, and the drawing register shows the revision in force.',
        'drawings',
      ],
      [
        'Material control',
        'Material is bought from approved suppliers with the Code specification, grade and required certificates on the order (10-6). At receipt it is checked against order and certificate, marked with its heat, and kept identifiable until the part is complete; what does not comply is segregated.',
        'materials suppliers',
      ],
      [
        'Examination and inspection program',
        'A traveler or inspection and test plan names every examination in its order, with the hold points of {company} and of the Authorized Inspector (10-7). Nobody works past a hold point before it is released and signed.',
        'itp',
      ],
      [
        'Correction of nonconformities',
        'A nonconformity is any condition that does not comply with the Code or this manual (10-8). It is marked, reported and held until its disposition is approved; a disposition that touches Code requirements is accepted by the Authorized Inspector before the work goes on.',
        'ncr',
      ],
      [
        'Welding',
        'All welding follows written procedures qualified to ASME Section IX, by welders and operators qualified for the work and with their continuity maintained (10-9). Filler metal is bought to SFA specifications, stored dry, and issued against a record.',
        'wps welders consumables',
      ],
      [
        'Nondestructive examination',
        'Examinations are made to written procedures after ASME Section V, by personnel qualified and certified under a written practice after SNT-TC-1A or CP-189 (10-10). {manager} accepts the reports and keeps them with the record of the weld.',
        'nde staff',
      ],
      [
        'Heat treatment',
        'Heat treatment follows written instructions that give rates, temperature and holding time (10-11). The chart names the parts and thermocouples; it is reviewed and accepted before further work.',
        'heat',
      ],
      [
        'Calibration of measurement and test equipment',
        'Instruments used for acceptance are identified and calibrated at set intervals against standards traceable to a national one (10-12). When one is found out of tolerance, what was accepted with it since its last calibration is examined again.',
        'equipment',
      ],
      [
        'Records retention',
        'Radiographs, Manufacturer’s Data Reports and the records behind them are retained for the time that the Code sets, and longer where the contract asks for it (10-13). Signed records are not changed; a correction is a new, signed entry.',
        'signatures',
      ],
      [
        'Sample forms',
        'The forms named in this manual are shown here with their revision (10-14). A form may be completed electronically when it holds the same information.',
        '',
      ],
      [
        'Inspection of boilers and pressure vessels / Authorized Inspector',
        'The Authorized Inspector has free access to all places, drawings, calculations, procedures and records that concern Code work, and chooses the hold points (10-15). {manager} gives timely notice of them and is the Inspector’s contact. The data report is presented for certification only when all requirements are met.',
        '',
      ],
    ],
  },
  nbr: {
    label: 'National Board R Certificate — repairs and alterations (NBIC Part 3, 1.7)',
    sections: [
      [
        'Title page and contents',
        'Quality control manual of {company} for repairs and alterations of pressure-retaining items under the National Board “R” Certificate of Authorization. The title page names the company, its address and the scope of the certificate.',
        '',
      ],
      [
        'Statement of policy and authority',
        'All repairs and alterations comply with the NBIC, the original code of construction and the jurisdiction. {manager} has the authority and responsibility for this quality system and the freedom to stop work that does not comply.',
        '',
      ],
      [
        'Manual control',
        'The manual is reviewed when the NBIC or the referenced codes change. {manager} prepares revisions; they are used after acceptance by the Authorized Inspection Agency, and each holder of a controlled copy receives them.',
        '',
      ],
      [
        'Organization',
        'The organization chart shows the persons who manage, engineer, perform and inspect repairs, and that quality control does not depend on production.',
        'staff',
      ],
      [
        'Scope of work',
        'This system covers the repairs and alterations named on the certificate, in the shop, in the field, or both. Work outside this scope is subcontracted to holders of the proper certificate, or declined.',
        '',
      ],
      [
        'Drawings, design and specifications',
        'Before work begins the original data report, drawings and calculations are obtained where available. The method of repair, and for an alteration the new calculations, are documented, approved and accepted by the Inspector.',
        'drawings',
      ],
      [
        'Material control',
        'Material complies with the original code of construction or another that the NBIC permits, and is bought with the certificates that it requires. It is checked at receipt and remains traceable to the finished repair.',
        'materials suppliers',
      ],
      [
        'Method of performing work',
        'A traveler lists the steps of each job with the hold points of {company} and of the Inspector. The Inspector accepts the method of repair before the work starts.',
        'itp',
      ],
      [
        'Welding, NDE and heat treatment',
        'Welding follows procedures and welders qualified to ASME Section IX; welding methods that replace heat treatment follow NBIC Part 3, 2.5. Examinations and heat treatment follow the original code of construction, written procedures and qualified personnel.',
        'wps welders nde heat',
      ],
      [
        'Examinations and tests',
        'After a repair the item is tested by a pressure test or another method that NBIC Part 3, 4.4 permits and the Inspector accepts. The test record names the pressure, medium, temperature, duration and gauges.',
        'tests',
      ],
      [
        'Calibration',
        'Measuring and test equipment is identified and calibrated at set intervals against traceable standards; overdue equipment is not used for acceptance.',
        'equipment',
      ],
      [
        'Acceptance and inspection; R forms',
        'The Inspector has access to all work and records. When all requirements are met, {manager} completes the R form, the Inspector certifies it, the nameplate is attached where required, and the form is distributed and registered.',
        'signatures',
      ],
      [
        'Nonconformities',
        'What does not comply is identified, reported and held until its disposition is approved and, where it touches the NBIC or the code of construction, accepted by the Inspector.',
        'ncr',
      ],
      ['Exhibits', 'The forms and tags named in this manual are shown here with their revision.', ''],
    ],
  },
  iso: {
    label: 'ISO 9001:2015 — Quality Manual',
    sections: [
      [
        '4 Context of the organization',
        '{company} determines the internal and external issues and the interested parties that bear on its quality management system, and reviews them at each management review (4.1, 4.2). The scope of the system covers the services and sites named here, with its processes and their interaction (4.3, 4.4).',
        '',
      ],
      [
        '5 Leadership',
        'Top management takes accountability for the quality management system, keeps the customer’s requirements in focus and communicates the quality policy (5.1, 5.2). Roles, responsibilities and authorities are assigned and known (5.3).',
        'staff',
      ],
      [
        '6 Planning',
        'Risks and opportunities are addressed in the plan of each project (6.1). Quality objectives are measurable, have an owner and a date, and are followed as key figures (6.2).',
        '',
      ],
      [
        '7 Support',
        'The people, infrastructure and calibrated equipment that the work needs are provided (7.1). Competence is determined, ensured and recorded (7.2), and documented information is controlled so that only current revisions are in use (7.5).',
        'staff equipment drawings',
      ],
      [
        '8 Operation',
        'Each project is planned and carried out under controlled conditions, with the customer’s requirements reviewed before they are accepted (8.1, 8.2, 8.5). External providers are evaluated (8.4), products are released only after the planned verifications (8.6), and nonconforming outputs are controlled (8.7).',
        'itp suppliers materials tests ncr',
      ],
      [
        '9 Performance evaluation',
        'Processes and customer satisfaction are monitored and the results analysed (9.1). Internal audits follow a programme (9.2), and management reviews the system at planned intervals (9.3).',
        'audits',
      ],
      [
        '10 Improvement',
        'When a nonconformity occurs it is corrected, its cause is determined, and the effect of the corrective action is verified (10.2). Lessons learned are used to improve the system continually (10.3).',
        'ncr',
      ],
    ],
  },
  b313: {
    label: 'ASME B31.3 — Contractor QC Program for process piping',
    sections: [
      [
        'Scope and responsibilities',
        'This program covers the fabrication, erection, examination and testing of process piping by {company}. {manager} is responsible for it and independent of production; examination by the contractor does not replace the inspection of the owner (340, 341).',
        'staff',
      ],
      [
        'Fluid service and examination requirements',
        'The owner designates the fluid service of each line. The extent of examination follows from it and from the engineering design: the project’s line classes hold it, and rejects lead to progressive examination (341.3.4, 341.4).',
        '',
      ],
      [
        'Materials',
        'Piping components comply with listed specifications and the line class (323, 326). Certificates are checked at receipt, and heat numbers remain traceable to the weld where the project requires it.',
        'materials suppliers',
      ],
      [
        'Welding qualifications',
        'Procedures, welders and operators are qualified to ASME Section IX (328.2). Each weld carries the mark of its welder or is recorded so that the welder is known.',
        'wps welders',
      ],
      [
        'Filler metal control',
        'Filler metal complies with the procedure, is stored as its maker recommends, and low-hydrogen electrodes are kept in ovens and issued for a limited time (328.3).',
        'consumables',
      ],
      [
        'Examination',
        'Personnel are qualified and certified for the method (342), and examinations follow written procedures (343, 344). Random examination covers the work of each welder, and results are judged by the acceptance criteria of 341.3.2.',
        'nde',
      ],
      [
        'Heat treatment and hardness',
        'Preheat and heat treatment follow the procedure and the requirements of 330 and 331. Charts are reviewed, and hardness is tested where the code or the design asks for it, before the line is tested.',
        'heat',
      ],
      [
        'Testing',
        'Each system is leak tested after heat treatment and examination are complete (345). The test record names the line, medium, pressure, duration and calibrated gauges, and the examiner who accepted it (345.2.7).',
        'tests equipment',
      ],
      [
        'Nonconformance and records',
        'Defective items are repaired or replaced and examined again (341.3.3). Nonconformances are reported, dispositioned and closed; examination records are kept for at least five years (346.3).',
        'ncr signatures',
      ],
    ],
  },
}
