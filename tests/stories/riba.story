# The bank gets the month's receipts as a file, and gets them once.
today 31/03/2026
begin in billed
choose Archivi > Banche dell'azienda
open BANCA
keys Ctrl+D
fill Codice: BAN2
fill Codice SIA:
keys Ctrl+S Escape
close
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BAN2
press Stampa
see Di altre banche o senza banca ce ne sono: 2
keys Return
pick Anche gli effetti di altre banche o senza banca: Sì
press Stampa
see Nella scheda della banca BAN2 manca il codice SIA
keys Escape
pick Anche gli effetti di altre banche o senza banca: No
fill Nostra banca: BANCA
field Nostra banca: BANCA
pick A capo dopo ogni record: Sì
picture bills-panel
file ~/riba.txt
press Stampa
press Avvia
see riba.txt. Vuoi segnare come definitivi gli effetti inviati alla banca?
keys Return
printed Totale degli effetti: 2 | 1.969,73
picture of page bills-list
written lines riba.txt: 16
written riba.txt: 300426300000000000098487-0987112700000000004521
written riba.txt: 310526300000000000098486-
written riba.txt: 00000020000000001969730000000000000000000016
close

# Nobody is asked for the name of a file that would be empty.
press Stampa
see Nessun effetto da inviare
keys Return

# The bank has lost it: it is made again, though all its bills are marked.
file ~/again.txt
press Stampa
press Continua
keys Shift+Ctrl+Return
press OK
press Lascia così
printed Totale degli effetti: 2 | 1.969,73
written lines again.txt: 16
close

# The list of what is still to be sent says that nothing is, before the page of the banks.
pick Stampa: Lista degli effetti da emettere
press Stampa
press Avvia
printed Nessun effetto corrisponde alla selezione.
printed pages 2
picture of page no-bills
close

choose Vendite > Distinta di presentazione
field Nostra banca: BANCA
field Banca: Banca Emiliana
fill Scadenze fino al: 30/04/2026
press Stampa
press Avvia
see Vuoi segnare gli effetti come presentati?
# It stands in the foot of the list, which can be read meanwhile; Return marks nothing.
see Pagina intera
keys End Return
not see Vuoi segnare
close
press Stampa
press Avvia
see Vuoi segnare gli effetti come presentati?
press Segna
printed Totale | 984,87
picture of page presentation-list
quit
