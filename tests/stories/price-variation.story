# Sale prices go up by seven per cent, articles get a category's code, and their turnover is worked out.
today 31/03/2026
begin in moved
choose Magazzino > Variazione dei prezzi
press Varia
see Questo listino non esiste
pick Prezzo: Di vendita
fill Variazione: 7
fill Arrotonda a: 0,05
picture price-variation-panel
press Varia
press Avvia
see Prezzi variati: 3
keys Return

# Goods without a catalogue price keep the price that they are sold at.
pick Parti da: Un altro prezzo
pick Origine: Di catalogo
press Varia
press Avvia
see Prezzi variati: 0. Senza il prezzo di partenza, resta quello di prima
keys Return
pick Calcolalo con una variazione: No
fill Prezzo fisso: 1
keys Ctrl+L
field Prezzo fisso: 1.936,27
keys Ctrl+L
field Prezzo fisso: 1,00
fill Prezzo fisso:
press Varia
see Norvo cancella il prezzo di vendita per tutti gli articoli.
press Annulla
close

choose Magazzino > Variazione dei codici
pick Archivio: Articoli
pick Campo: IVA
fill Vecchio codice: 22
# F4 offers the codes that the chosen field may have
keys F4
open IVA 10%
field Nuovo codice: 10
fill Nuovo codice: 99
see non è in archivio
fill Nuovo codice: 10
picture code-variation-panel
press Varia
press Avvia
see Schede variate: 2
keys Return
close

choose Magazzino > Indici di rotazione
press Calcola
press Avvia
see Indici calcolati: 3
keys Return
close

choose Magazzino > Articoli
open Tazzine
field Prezzo: 24,10
field Prezzo con IVA: 26,51
field IVA: 10
press Rotazione
field Indice: 2,91
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Azzeramento dei progressivi
pick Giacenze e progressivi degli articoli: Sì
press Azzera
see nel magazzino 01
picture zeroing-question
press Azzera
see I progressivi sono azzerati
keys Return
close

# What costs less than a step keeps its price.
choose Magazzino > Variazione dei prezzi
pick Prezzo: Di vendita
pick Calcolalo con una variazione: Sì
fill Variazione: 0
fill Arrotonda a: 50
pick Arrotondamento: Per difetto
press Varia
press Avvia
see Prezzi variati
keys Return
close
choose Magazzino > Articoli
open Tazzine
field Prezzo: 24,10
quit
