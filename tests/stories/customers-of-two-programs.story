# Two branches had a program each, and some customers in common. These have another code in the second list, which has no tax numbers: they are asked about, and not doubled.
today 31/03/2026
begin in preset
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Clienti e fornitori
    file ~/#.csv
    press Importa
    press Avvia
make file clienti modena.csv: Codice,Ragione sociale,Località,Indirizzo;901,Bar Lux,Modena,Via Emilia 4;902,Rossi Mario,Parma,Via Po 1;903,Rossi Mario,Parma,Via Po 1
do take in: clienti modena
see importate: 3, Errori: 0
keys Return
close

# The same firm, a namesake in another street, one in another town, and a new one
make file clienti parma.csv: Codice,Ragione sociale,Località,Indirizzo;A1,Bar Lux,Modena,Via Emilia 4;A2,Rossi Mario,Parma,Via Adda 7;A3,Bar Lux,Carpi,Via Emilia 4;A4,Bar Nuovo,Parma,Via Po 1
do take in: clienti parma
see importate: 3, Errori: 1
see potrebbe essere una scheda che c'è già
keys Return
written *.err: A1
close

# Each program's own list may come again.
do take in: clienti modena
see Errori: 0
