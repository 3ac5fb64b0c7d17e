# A supplier's invoice is paid by the number that it has on paper: its item has the year before that.
today 31/03/2026
begin in emilia
steps bought
    fill Causale: FA
    fill Cliente/fornitore: F00004
    fill Documento n.: #
steps for
    fill-cell 1 Conto: 30.01.001
    fill-cell 1 Imponibile: #
    fill-cell 1 Aliquota: 22
    keys Ctrl+S
    see Salvato
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
do bought: A/7
do for: 100
do bought: A/8
do for: 200
keys Ctrl+1
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Partita: a/8
cell 1 Partita: 26A/8
cell 1 Dare: 244,00
keys Ctrl+S
see Salvato
