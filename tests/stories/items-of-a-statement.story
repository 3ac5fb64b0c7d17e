# The former program has its open items as a statement of account: Dare, Avere and a Saldo that goes on from line to line. What is owed is
# what that comes to in the end. Another list has one column of amounts, and D or A beside it.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Partite
    file ~/#.csv
    press Importa
    press Avvia
steps shut
    keys Return
    close
today 10/09/2026
begin in emilia
make file clienti.csv: Cliente,N. documento,Data documento,Scadenza,Dare,Avere,Saldo;C00002,3001,01/08/2026,30/09/2026,100,,100;C00002,3002,10/08/2026,30/09/2026,"1.050,50","1.000,50",150;C00002,3003,20/08/2026,30/09/2026,,30,120;C00002,3004,20/08/2026,30/09/2026,30,30,120
do take in: clienti
see Schede importate: 3, Errori: 0, Warning: 0
see Già saldate, e perciò non importate: 1
do shut
do take in: clienti
see Già uguali al file: 3
do shut
make file lettere.csv: Cliente,N. documento,Data documento,Scadenza,Importo,D/A,Saldo;C00001,4001,01/08/2026,30/09/2026,100,D,100;C00001,4002,10/08/2026,30/09/2026,10,A,90;C00001,4003,10/08/2026,30/09/2026,10,X,80
do take in: lettere
see Schede importate: 2, Errori: 1
press Chiudi
written *lettere.err: Nel file scrivi D per Dare, A per Avere
change file *lettere.err: ,X, => ,A,
file *lettere.err
press Importa
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed 3003 | -30,00
printed Totale Bar Aurora | 80,00
printed Totale Hotel Gabbiano | 120,00
choose Archivi > Chiudi tutte le finestre

# A supplier's invoices stand in Avere. The second one has two instalments.
make file fornitori.csv: Fornitore,N. documento,Data documento,Scadenza,Dare,Avere,Saldo;F00004,11,01/08/2026,30/09/2026,,70,70;F00004,12,01/08/2026,30/09/2026,,50,120;F00004,12,01/08/2026,31/10/2026,,50,170;F00004,13,10/08/2026,30/09/2026,10,,160
do take in: fornitori
see Schede importate: 3, Errori: 0, Warning: 0
do shut
choose Archivi > Clienti e fornitori
open Ingrosso Padano
press Scadenzario
printed 31/10/2026 | 12 | 50,00
printed Totale generale | 160,00
choose Archivi > Chiudi tutte le finestre

# What is left of each invoice stays what the list says.
make file residui.csv: Cliente,N. documento,Data documento,Scadenza,Importo,Saldo;C00003,5001,01/08/2026,30/09/2026,100,100;C00003,5002,10/08/2026,30/09/2026,80,30
do take in: residui
see Schede importate: 2, Errori: 0
do shut
choose Archivi > Clienti e fornitori
open Comune di Valfonda
press Scadenzario
printed Totale generale | 130,00
choose Archivi > Chiudi tutte le finestre

# Customers may stand by their names, which begin alike. Of two that are called the same the line is refused by that name.
make file nuovi.csv: Codice,Ragione sociale,Città;C00031,Ristorante Alfa,Asti;C00032,Ristorante Beta,Asti;C00033,Bar Doppio,Asti;C00034,Bar Doppio,Alba
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/nuovi.csv
press Importa
press Avvia
do shut
make file nomi.csv: Ragione sociale,N. documento,Data documento,Scadenza,Importo,D/A,Saldo;Ristorante Alfa,5001,01/08/2026,30/09/2026,100,D,100;Ristorante Alfa,5002,10/08/2026,30/09/2026,50,D,150;Ristorante Beta,5003,10/08/2026,30/09/2026,50,D,50;Ristorante Beta,5004,10/08/2026,30/09/2026,20,D,70;Bar Doppio,5005,10/08/2026,30/09/2026,20,D,20
do take in: nomi
see Schede importate: 4, Errori: 1
see si chiama così: Cliente/fornitore «Bar Doppio». Quelle
press Chiudi
close
choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed Totale Ristorante Alfa | 150,00
printed Totale Ristorante Beta | 70,00
choose Archivi > Chiudi tutte le finestre

# What has been paid of an invoice has a line of its own there, with its day or without
make file incassi.csv: Cliente,N. documento,Data documento,Scadenza,Dare,Avere,Saldo;C00031,6001,01/08/2026,30/11/2026,100,,250;C00031,6001,01/08/2026,,,60,190;C00031,6002,01/08/2026,30/11/2026,70,,260;C00031,6002,01/08/2026,30/11/2026,,70,190
do take in: incassi
see Schede importate: 1, Errori: 0, Warning: 0
see Già saldate, e perciò non importate: 1
do shut
do take in: incassi
see Già uguali al file: 1
do shut
choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed 30/11/2026 | 6001 | 40,00
printed Totale Ristorante Alfa | 190,00
choose Archivi > Chiudi tutte le finestre

# They pay the first instalments, and a part of the next. Who has paid too much is owed the rest. Lines that owe twice on one day may be the same
make file acconti.csv: Cliente,N. documento,Data documento,Scadenza,Dare,Avere;C00032,8001,01/08/2026,30/09/2026,50,;C00032,8001,01/08/2026,31/10/2026,60,;C00032,8001,01/08/2026,,,100;C00032,8002,01/08/2026,30/09/2026,50,;C00032,8002,01/08/2026,31/10/2026,60,;C00032,8002,01/08/2026,,,50;C00032,8002,01/08/2026,,,20;C00032,8003,01/08/2026,15/09/2026,,71;C00032,8003,01/08/2026,30/09/2026,50,;C00032,8003,01/08/2026,31/10/2026,60,;C00032,8004,01/08/2026,30/09/2026,50,;C00032,8004,01/08/2026,,,40;C00032,8004,01/08/2026,,,33;C00032,8005,01/08/2026,,,20;C00032,8005,01/08/2026,,,25;C00032,8005,01/08/2026,30/09/2026,100,;C00032,8006,01/08/2026,30/09/2026,50,;C00032,8006,01/08/2026,30/09/2026,50,;C00032,8006,01/08/2026,,,20
do take in: acconti
see Schede importate: 5, Errori: 1, Warning: 0
press Chiudi
close
do take in: acconti
see Già uguali al file: 5
press Chiudi
close
choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed 31/10/2026 | 8001 | 10,00
printed 31/10/2026 | 8002 | 40,00
printed 31/10/2026 | 8003 | 39,00
printed 8004 | -23,00
printed 30/09/2026 | 8005 | 55,00
printed Totale Ristorante Beta | 191,00
choose Archivi > Chiudi tutte le finestre

# Where only the last line of an account has its balance, that may be taken for what is left of an invoice of 50: he is told
make file ultima.csv: Cliente,N. documento,Data documento,Scadenza,Importo,Saldo;C00031,7001,01/08/2026,30/09/2026,100,;C00031,7002,10/08/2026,30/09/2026,50,150;C00032,7003,10/08/2026,30/09/2026,50,20
do take in: ultima
see Schede importate: 2, Errori: 1, Warning: 1
press Chiudi
written *ultima.msg: entrata per l'importo che il file dà in Saldo
