# A list has a customer twice, with the address of before and that of now: he gets one card, and the person hears of the other line.
today 31/03/2026
begin in emilia
steps take in
    pick Archivio: #
    press Importa
    press Avvia
make file clienti.csv: Codice cliente,Ragione sociale,Indirizzo;202,Bar Due,Via Po 2;202,Bar Due,Via Po 2;202,Bar Due,Via Roma 22;203,Bar Due,Via Adda 3
choose Manutenzione > Importa…
file ~/clienti.csv
do take in: Clienti e fornitori
see Schede importate: 2, Errori: 1
keys Return
written *clienti.err: Questo codice è anche in un'altra riga del file
written *clienti.err: Via Roma 22

# What he owes finds him
make file partite.csv: Codice cliente,N. fattura,Data fattura,Totale;202,7,10/01/2026,100
file ~/partite.csv
do take in: Partite
see Schede importate: 1, Errori: 0
