# An unpaid invoice of 2052 was to be one of 2025: the card asks before it saves it, and the list tells of it.
today 12/03/2026
begin in counter
choose Contabilità > Partite
keys Ctrl+N
fill Cliente/fornitore: C00003
fill Documento n.: 44
fill Data documento: 02/12/2052
fill Imponibile: 100
keys Ctrl+S
see La data del documento è nel futuro
keys Return
focus Data documento
fill Data documento:
keys Ctrl+S
see Senza la data del documento
keys Return
fill Data documento: 02/12/2025
keys Ctrl+S
see Salvato
keys Escape
close

choose Vendite > Effetti
keys Ctrl+N
fill Cliente: C00003
fill Scadenza: 31/03/2062
fill-cell 1 Fattura: 44
fill-cell 1 Totale: 100
keys Ctrl+S
see fra più di dieci anni
press Salva così
see Salvato
keys Escape
open 100,00
press Modifica
fill Scadenza: 31/03/2026
fill-cell 1 Data: 02/12/2052
fill-cell 2 Fattura: 45
fill-cell 2 Data: 03/12/2025
fill-cell 2 Totale: 10
keys Ctrl+S
see è nel futuro
keys Return
caret 1 Data
fill-cell 1 Data: 02/12/2025
keys Ctrl+S
see Salvato
keys Escape

# A date that was saved so says nothing of the next one.
open 110,00
press Modifica
fill-cell 1 Data: 02/12/2027
keys Ctrl+S
see è nel futuro
press Salva così
see Salvato
press Modifica
fill-cell 2 Data: 03/12/2052
keys Ctrl+S
see è nel futuro
keys Return
caret 2 Data
fill-cell 2 Data: 03/12/2025
keys Ctrl+S
see Salvato
keys Escape
close

make file p.csv: Cliente/fornitore,Documento n.,Data documento,Totale;C00003,12,02/12/2052,122;C00003,13,02/12/2025,122
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/p.csv
press Importa
press Avvia
see importate: 2, Errori: 0, Warning: 1
written *.msg: La data del documento è nel futuro
