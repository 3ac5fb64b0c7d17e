# Two orders of one customer leave in one movement; a kit, an advance, the print, and the copy of what is missing.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: c00001
keys F5 F6
grey Situazione
fill-cell 1 Articolo: POSA
to-cell 1 Quantità
field Giacenza:
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
field Giacenza: 6
press Evasione
fill Dal deposito: 02
press Righe
field Giacenza: 0
press Evasione
fill Dal deposito: 01
press Righe
field Giacenza: 6
to-cell 1 Articolo
keys Alt+8
picture order-details
keys Escape
to-cell 2 Articolo
type BAR
keys Return
type 2
keys Return
cell 2 Quantità: 4
cell 3 Da evadere: 2
press Evasione
fill Evadi con: FT
fill Causale:
keys Shift+Tab F4
row 2: VEN Vendita
rows 3
keys Down Return
pick Evasione: Con un movimento
press Spese e acconti
fill Caparra: 100
picture order-advances
press Stampa
press Avvia
keys Return
picture of page customer-order-print
printed Caparra versata | -100,00
close
see Confermato

keys F6
keys Up Up Space
keys Down Down Down Space
picture order-evasion-chosen
press Evadi
picture order-movement
cell 1 Articolo: TAZ
cell 2 Articolo: MAC
cell 3 Articolo: TAZ
cell 3 Quantità: 50
fill Data: 31/03/2026
keys Ctrl+S
see Salvato
choose Magazzino > Movimenti di magazzino
rows 2
close
keys Escape
see Evaso in parte
cell 1 Da evadere: 4
cell 2 Da evadere:
close
row 1: Aurora Evaso in parte
close

choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 90
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 60
fill-cell 2 Prezzo: 10
keys F9 Return Escape
keys F9
press Avvia
printed Macinacaffè
close
press Modifica
fill-cell 1 Non evadibile: 5
fill-cell 2 Non evadibile: 45
keys Ctrl+S
see Riga 1 · Macinacaffè
see Non evadibile supera quanto resta da evadere
keys Escape
fill-cell 1 Non evadibile: 4
keys Ctrl+S
see Salvato
keys Ctrl+D
see solo ciò che manca
press Solo ciò che manca
cell 1 Articolo: TAZ
cell 1 Quantità: 15
field Totale: 183,00
to-cell 2 Articolo
keys Return Return
see Salvato
quit
