# A firm has moved in, and types the numbers that everybody knows: they stand in "Codice alternativo". Some are also the beginning of another
# customer's VAT number, or of many, and some are longer than our own codes.
today 12/01/2026
begin in preset
make file clienti.txt: Codice alternativo|Ragione sociale|Località|Partita IVA|Pagamento;9|Hotel Milano|Milano|12345678903|BB30;12|Mensa Aurora|Parma|09374020999|BB30;21|Scuola Verdi|Parma|09235810349|BB30;5010002|Forno Neri|Parma||BB30;5010003|Forno Bruni|Parma||BB30
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.txt
press Importa
press Avvia
see importate: 5, Errori: 0
keys Return
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: 12
see Mensa Aurora
fill Cliente: 21
see Scuola Verdi
fill Cliente: 9
see Hotel Milano
fill Cliente: 5010002
see Forno Neri
fill Cliente: IT09374020999
see Mensa Aurora
# Nobody has number 123: who means the VAT number that begins so sees whose it is, and takes it.
fill Cliente: 123
see Hotel Milano
picture old-numbers-nobody
keys Escape Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

# The list finds them in the same way.
choose Archivi > Clienti e fornitori
press Trova
type 12
keys Return
see Mensa Aurora
choose Archivi > Chiudi tutte le finestre

# So does an invoice in the journal.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 12/01/2026
keys Return
type FV
keys Return
type 12
keys Return
see Mensa Aurora
