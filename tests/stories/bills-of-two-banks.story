# Receipts of two banks and of long terms go to one of them: its slip has what its file has. Those that aren't due
# yet aren't collected with the others.
today 31/03/2026
begin in billed
choose Archivi > Banche dell'azienda
open BANCA
keys Ctrl+D
fill Codice: BAN2
keys Ctrl+S Escape
close
choose Vendite > Effetti
open 984,86
press Modifica
fill Nostra banca: BAN2
fill Scadenza: 31/07/2026
keys Ctrl+S
see Salvato
close
close
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BANCA
pick Anche gli effetti di altre banche o senza banca: Sì
file ~/riba.txt
press Stampa
press Avvia
press Segna
printed Totale degli effetti: 2 | 1.969,73
not printed Tutte le banche · 
not printed BAN2
close
close
choose Vendite > Distinta di presentazione
field Nostra banca: BANCA
field Scadenze fino al: 31/07/2026
press Stampa
press Avvia
press Segna
printed Totale | 1.969,73
quit

today 04/05/2026
start again BILLED
choose Vendite > Effetti e file RiBa
pick Stampa: Lista di incasso
picture bills-to-collect
press Stampa
press Avvia
press Segna
printed Totale degli effetti: 1 | 984,87
close
pick Stampa: File RiBa
not see 04/05/2026
pick Stampa: Lista degli effetti da emettere
pick Solo i pagati, per eliminarli: Sì
see 04/05/2026
quit
