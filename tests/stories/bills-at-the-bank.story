# A firm moves in with bills of which some are at the bank already: the list of its old program says so. They aren't sent once more.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Effetti
    file ~/#.csv
    press Importa
    press Avvia
steps shut
    keys Return
    choose Archivi > Chiudi tutte le finestre
today 07/01/2026
begin in emilia
make file effetti.csv: Cliente|Fattura|Data fattura|Scadenza|Importo|Stato;C00002|801|30/11/2025|31/01/2026|100|Presentato;C00002|802|30/11/2025|31/01/2026|200|Da presentare;C00002|803|30/11/2025|31/01/2026|300|
do take in: effetti
see importate: 3, Errori: 0
do shut
make file presentati.csv: Cliente|Fattura|Data fattura|Scadenza|Importo|Data presentazione;C00002|804|30/11/2025|31/01/2026|400|10/12/2025;C00002|805|30/11/2025|31/01/2026|500|
do take in: presentati
see importate: 2, Errori: 0
do shut
choose Vendite > Effetti
keys Home Return
see Definitivo · In distinta
press Successivo
see Ricevuta bancaria 2
not see In distinta
press Successivo
see Ricevuta bancaria 3
not see In distinta
press Successivo
see Definitivo · In distinta
press Successivo
see Ricevuta bancaria 5
not see In distinta
choose Archivi > Chiudi tutte le finestre
# The next day one more has gone there, and one has a date that is only planned.
make file domani.csv: Cliente|Fattura|Data fattura|Scadenza|Importo|Stato|Data presentazione;C00002|801|30/11/2025|31/01/2026|100|Presentato|;C00002|802|30/11/2025|31/01/2026|200|Presentato|07/01/2026;C00002|806|30/11/2025|31/01/2026|300|Da presentare|20/01/2026
do take in: domani
see Schede nuove: 1, cambiate: 1
see Già uguali al file: 1
do shut
choose Vendite > Effetti
keys Home Down Return
see Definitivo · In distinta
field Data distinta: 07/01/2026
press Chiudi
keys End Return
see Ricevuta bancaria 6
not see In distinta
