# The bank has lost its file of receipts, and it is made again later: without the one that was collected meanwhile. Who forgets the two keys keeps the file that he has.
today 31/03/2026
begin in billed
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BANCA
pick A capo dopo ogni record: Sì
file ~/riba.txt
press Stampa
press Avvia
see Vuoi segnare come definitivi gli effetti inviati alla banca?
keys Return
close
quit
today 10/05/2026
start again BILLED
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BANCA
pick A capo dopo ogni record: Sì
file ~/riba.txt
press Stampa
see già inviati e non ancora scaduti sono 1
press Continua
press Avvia
see Nessun effetto da inviare
keys Return
written lines riba.txt: 16
close
file ~/again.txt
press Stampa
press Continua
keys Shift+Ctrl+Return
press OK
press Lascia così
printed Totale degli effetti: 1 | 984,86
written lines again.txt: 9
