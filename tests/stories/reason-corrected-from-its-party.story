# FV typed for a supplier's invoice: his code doesn't suit it, and who goes back corrects the reason.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2 Return
type FV
keys Return
type F00004
keys Return
see non è adatto alla causale
keys Shift+Tab Shift+Tab
focus Causale
type FA
keys Return
type F00004
keys Return
field Cliente/fornitore: F00004
focus Documento n.
