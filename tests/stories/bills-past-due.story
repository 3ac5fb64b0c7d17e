# The first bill fell due before the file for the bank was made; the second had no bank of ours, and gets the one
# that it is sent to.
today 04/05/2026
begin in billed
choose Vendite > Effetti
open 984,86
press Modifica
fill Nostra banca:
keys Ctrl+S
close
close

choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
pick Anche gli effetti di altre banche o senza banca: Sì
pick A capo dopo ogni record: Sì
file ~/riba.txt
press Stampa
see Effetto nr. 1, Bar Aurora: 984,87, scaduto il 30/04/26
picture bills-past-due
press Lasciali fuori
press Avvia
press Segna
printed Totale degli effetti: 1 | 984,86
written lines riba.txt: 9
close
close

choose Vendite > Distinta di presentazione
field Nostra banca: BANCA
press Stampa
press Avvia
press Segna
printed Totale | 984,86
quit
