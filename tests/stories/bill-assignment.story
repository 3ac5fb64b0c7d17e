# A bill without a bank of ours is given one, goes out on its form, and is printed again only by force.
today 31/03/2026
begin in billed
choose Vendite > Effetti
open 984,87
press Modifica
fill Nostra banca:
press Salva
choose Archivi > Chiudi tutte le finestre

choose Vendite > Assegnazione degli effetti
field Nostra banca: BANCA
pick Dopo la stampa assegna gli effetti alla banca: Sì
press Stampa
press Avvia
see Vuoi assegnarli a
press Assegna
see Effetti assegnati: 1.
keys Return
printed Totale | 984,87
picture of page assigned-bills
close
press Stampa
press Avvia
see Nessun dato
keys Return

choose Vendite > Effetti e file RiBa
pick Stampa: Ricevute su modulo
field Luogo e data: Reggio Emilia, 31/03/26
press Stampa
press Avvia
see Vuoi segnare come definitivi gli effetti stampati?
press Segna
close
press Stampa
press Avvia
see Nessun dato
keys Return
press Stampa
keys Shift+Ctrl+Return
press OK
press Lascia così
printed novecentoottantaquattro/87#
quit
