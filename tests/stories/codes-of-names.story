# The old program called its customers and suppliers by the beginning of their names. Ferramenta Aurora is FER01 there, a customer and a supplier, and stays
# both; what she owes us is no debt of ours.
steps take
    choose Manutenzione > Importa…
    pick Archivio: #
    press Importa
    press Avvia
today 12/01/2026
begin in preset
make file fornitori.txt: Codice|Ragione sociale|Località|Pagamento;FER01|Ferramenta Aurora|Parma|BB30;CHI01|Chimica Po|Parma|BB30;5010002|Cartiera Enza|Parma|BB30
file ~/fornitori.txt
do take: Clienti e fornitori
see importate: 3, Errori: 0
keys Return
close
make file clienti.txt: Codice|Ragione sociale|Località|Pagamento;ALB01|Albergo Luna|Parma|BB30;CAR01|Carrozzeria Verdi|Parma|BB30;FER01|Ferramenta Aurora|Parma|BB30;F00000|Dogana|Ravenna|BB30
file ~/clienti.txt
do take: Clienti e fornitori
picture codes-of-names
see importate: 4, Errori: 0
keys Return
close

# Brought again they are the same cards.
make file clienti.txt: Codice|Ragione sociale|Località|Pagamento;ALB01|Albergo Luna|Modena|BB30;CAR01|Carrozzeria Verdi|Modena|BB30;FER01|Ferramenta Aurora|Modena|BB30
file ~/clienti.txt
do take: Clienti e fornitori
see importate: 3, Errori: 0
keys Return
close
choose Archivi > Clienti e fornitori
picture codes-of-names-list
choose Archivi > Chiudi tutte le finestre

make file partite clienti.txt: Codice cliente|Ragione sociale|Tipo|N. fattura|Data|Totale;CAR01|Carrozzeria Verdi|FT|6|03/12/2025|244;FER01|Ferramenta Aurora|FT|5|03/12/2025|122;CHI01|Chimica Po|FT|7|03/12/2025|61
file ~/partite clienti.txt
do take: Partite
picture codes-of-names-items
see Schede importate: 2, Errori: 1
keys Return
close
choose Contabilità > Scadenzari e partite
pick Prospetto: Scadenzario clienti
press Stampa
press Avvia
printed C00004 Ferramenta Aurora
choose Archivi > Chiudi tutte le finestre

# Where neither the list nor its file says whose they are, the person does, for all of them.
make file ditte.txt: Codice|Ragione sociale|Pagamento;FIO01|Fiorista Rosa|BB30;BAR01|Bar Sport|BB30;TOTALE|Totale Energie|BB30;CARROZZA|Rossi Maria|BB30
file ~/ditte.txt
do take: Clienti e fornitori
see Che cosa sono?
press Clienti
see importate: 4, Errori: 0
keys Return
close
choose Archivi > Clienti e fornitori
see C00005 Fiorista Rosa
choose Archivi > Chiudi tutte le finestre

# A code of hers that is longer than ours finds her again. C0000012 may be one of ours with a slip of the hand.
make file clienti.txt: Codice|Ragione sociale|Località;CARROZZA|Rossi Maria|Modena;C0000012|Bar Sport|Modena
file ~/clienti.txt
do take: Clienti e fornitori
see importate: 1, Errori: 1
keys Return
close
make file partite clienti.txt: Codice cliente|Tipo|N. fattura|Data|Totale;CARROZZA|FT|8|03/12/2025|244
file ~/partite clienti.txt
do take: Partite
see Schede importate: 1, Errori: 0
