# Who presses Return at once after a save stays at what the question is about.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 12
fill Totale di controllo: 1220
to-cell 1 Conto
type-rows 1: 31.02.003 | 100 | 22
keys Ctrl+S
see Il totale di controllo è diverso
picture hasty-return
keys Return
not see Salvato
focus Totale di controllo
fill Totale di controllo: 122
keys Ctrl+S
see Salvato

# An invoice that is paid already
steps pay
    keys Ctrl+N Ctrl+1
    fill Causale: PAG
    fill-cell 1 Conto dare: F00004
    fill-cell 1 Partita: 2612
    fill-cell 1 Dare: 122
    fill-cell 1 Avere: 122
    keys Ctrl+S
do pay
see Salvato
do pay
see supera quanto resta aperto
keys Return
see : Nuovo
caret 1 Partita
