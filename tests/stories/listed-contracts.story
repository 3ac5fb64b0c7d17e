# Contract prices that are typed into a spreadsheet, in the form that Esporta writes, may name customers by their old codes or their names. A
# plain list of contracts or of fixed assets isn't sent on to another archive as if it were that one's.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: #
today 10/02/2026
begin in counter
make file cespiti.csv: Codice|Descrizione|Data acquisto|Costo|Aliquota;1|Furgone|10/05/2024|20000|20
do take in: Cespiti
file ~/cespiti.csv
press Importa
see forse elenca «Articoli»
see scrivine una a mano
keys Return
choose Archivi > Chiudi tutte le finestre

make file clienti.csv: Codice|Ragione sociale;0072|Edil Müller
do take in: Clienti e fornitori
file ~/clienti.csv
press Importa
press Avvia
see Schede nuove: 1
keys Return
choose Archivi > Chiudi tutte le finestre
make file accordi.txt: TYPE|ACCD|ACcl|ACda|ACal|Automatico;TYPE|RQCA|Prezzo di vendita;1|VECCHIO|0072|01/01/2026|31/12/2026|Sì;2|MAC|170;1|NOME|Edil Müller|01/01/2026|31/12/2026|;2|TAZ|18
do take in: Accordi quadro
file ~/accordi.txt
press Importa
press Avvia
see Schede importate: 2, Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Accordi quadro
open VECCHIO
see Edil Müller
close
open NOME
see Edil Müller
