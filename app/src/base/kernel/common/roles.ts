// Which screens a team member's side bar shows. The QC manager, and whoever is on no team, sees all.

export type Role = 'manager' | 'inspector' | 'nde' | 'doccontrol' | 'shop' | 'client' | 'viewer'

export const ROLE_VIEWS: Partial<Record<Role, string>> = {
  inspector:
    'dashboard welds weldmap lots welders welderperf wps materials consumables heat production testpacks spools joints mc coatings pipeline equipment labels drawings requests ncr data sharing help',
  nde: 'dashboard welds lots welders materials heat requests ncr equipment sharing help',
  doccontrol: 'dashboard welds drawings docs turnover specs codes itp mail client labels data sharing help',
  shop: 'dashboard spools welds testpacks labels sharing help',
  client: 'dashboard welds lots testpacks spools itp ncr turnover help',
  viewer: 'dashboard welds lots testpacks spools ncr turnover help',
}

export const seesScreen = (role: Role, screen: string): boolean => ROLE_VIEWS[role]?.split(' ').includes(screen) ?? true
