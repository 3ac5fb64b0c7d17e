# Many suppliers' invoice numbers are longer than the field: their ends tell them apart, typed as in a list that comes in.
today 12/01/2026
steps invoice
    fill Causale: FA
    fill Cliente/fornitore: F00004
    fill Documento n.: #
    see È più lungo del campo: ne resta la fine
    fill Data documento: 10/01/2026
    fill-cell 1 Conto: 30.01.001
    fill-cell 1 Imponibile: 1000
    fill-cell 1 Aliquota: 22
    keys Ctrl+S
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 12/01/2026
do invoice: 2026/FE/001234
see Salvato: Registrazione 1
do invoice: 2026/FE/001235
press Salva così
see Salvato: Registrazione 2
do invoice: 2026/FE/001235
see già registrato
close
press Abbandona
choose Archivi > Chiudi tutte le finestre

make file partite.csv: Cliente/fornitore,Causale,Documento n.,Data documento,Imponibile;F00004,FA,2026/FE/001235,10/01/2026,1000;F00004,FA,2026/FE/001236,11/01/2026,500
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/partite.csv
press Importa
press Avvia
see importate: 1, Errori: 0, Warning: 2
see Già uguali al file: 1
written *.msg: ne è entrata la fine
keys Return
make file versamenti.txt: TYPE|MODT|MOCA|MOND;TYPE|RNDA|RNAV|RNID|RNIA;1|12/01/2026|GIRO|2026/FE/007777;2|14.01.001|10.01.001|1000,00|1000,00
pick Archivio: Prima nota
file ~/versamenti.txt
press Importa
press Avvia
see importate: 1
keys Return
close
choose Contabilità > Prima nota
open GIRO
field Documento n.: /FE/007777
choose Archivi > Chiudi tutte le finestre

# Whoever pays names the item by the whole number.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 12/01/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 262026/FE/001234
cell 1 Partita: 26/FE/001234
choose Archivi > Chiudi tutte le finestre
press Abbandona

# A number that fills its field loses nothing to a stray blank, nor to a letter put into its middle.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 2026/00123
keys Shift+Tab End Space Tab
field Documento n.: 2026/00123
keys Shift+Tab Home
type X
see Il campo è pieno: 10 caratteri
keys Tab
field Documento n.: 2026/00123
fill Documento n.: 2026/00123
keys Shift+Tab End Space
type A
see È più lungo del campo: ne resta la fine
keys Tab
field Documento n.: 26/00123 A
# The blank before the part that stays goes with what was before it.
fill Documento n.: FATT 2026/0123
field Documento n.: 2026/0123
# What is lost is told to the last letter, and no longer once the former number is back.
fill Documento n.: FT 2026/00123
see È più lungo del campo: ne resta la fine
field Documento n.: 2026/00123
fill Documento n.: 2026/FE/001234
see È più lungo del campo: ne resta la fine
keys Shift+Tab Ctrl+Backspace
not see È più lungo del campo
choose Archivi > Chiudi tutte le finestre
press Abbandona

# Whoever looks for an invoice types its number as it stands on paper.
choose Contabilità > Prima nota
keys Ctrl+F
fill Testo: 2026/FE/001234
press Trova
field Documento n.: /FE/001234
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
keys Ctrl+F
fill Testo: 2026/FE/001235
press Trova
field Documento n.: /FE/001235
