# The former program's list of bills to be sent has the customers' codes and names, and the bank that was to get them: ours, by its name or its
# code. The customer is asked at his own bank for the money, whose branch his card tells.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Effetti
    file ~/#.csv
    press Importa
    press Avvia
today 10/09/2026
begin in emilia
make file effetti.csv: Banca,Cod. Cliente,Ragione Sociale,N. Fattura,Data Fattura,Scadenza,Importo;Banca Emiliana,C00001,Bar Aurora,901,31/07/2026,31/10/2026,300;B00001,,Bar Aurora,902,31/07/2026,31/10/2026,200;BANCA,C00001,Bar Aurora,903,31/07/2026,31/10/2026,100;Cassa Padana,C00001,Bar Aurora,904,31/07/2026,31/10/2026,50;Cassa Padana,C00002,Hotel Gabbiano,905,31/07/2026,31/10/2026,25;Banca Ignota,C00002,Hotel Gabbiano,906,31/07/2026,31/10/2026,25;Banca Emiliana,C00002,Hotel Gabbiano,907,31/07/2026,31/10/2026,
do take in: effetti
see Schede importate: 5, Errori: 2, Warning: 0
see Nessuna scheda, o più d'una, si chiama così: Banca «Banca Ignota». Quelle
press Chiudi
close
choose Vendite > Effetti
keys Home Return
field Banca: B00002
field Nostra banca: BANCA
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BANCA
pick A capo dopo ogni record: Sì
file ~/riba.txt
press Stampa
press Avvia
keys Return
written riba.txt: 30000-09871127000000000045210987202600
written riba.txt: 20000-09871127000000000045210987202600
written riba.txt: 10000-09871127000000000045210987202600
written riba.txt: 5000-09871127000000000045210987202600
written riba.txt: 2500-09871127000000000045210987202600
