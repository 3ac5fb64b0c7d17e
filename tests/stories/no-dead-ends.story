# No window closes without a word, no draft carries a number, and what Norvo asks about can be seen.
today 31/03/2026
begin in shelves
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 0
field Numero:
keys Ctrl+S
see Riga 2 · Macinacaffè
see Manca il prezzo
picture row-without-price
keys Escape
fill-cell 1 Prezzo: 0
keys Ctrl+S
see Righe 1 e 2
keys Escape
fill-cell 1 Prezzo: 22,50
fill-cell 2 Prezzo: 100
keys Ctrl+S
see Da confermare
not see Ordine 1
field Numero:
grey Evadi…
keys F6
see L'ordine non è confermato
keys Return
keys F9
printed Bozza d'ordine
see confermi l'ordine?
picture order-asks
keys Return
# the order takes its draft's place, and can be printed from there
printed Conferma d'ordine 1
picture order-confirmed
keys Escape
see Ordine 1 · Bar Aurora
keys F5
see Non è ancora stato consegnato nulla
keys Return

# On its title the space bar leaves the whole order out, and Return delivers what is left.
keys F6 Space Return
see Scegli almeno una riga
keys Return
see Da evadere
picture evasion-rows
keys Escape
grey Successivo

# A whole page shows the total.
press Stampa
press Avvia
press Pagina intera
picture print-whole-page
press Ingrandisci
picture print-true-size
close
keys Escape
close

# The digits of a new code go on by themselves; its letter is chosen.
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: C00090
see Il numero lo dà Norvo
field Codice: C00006
fill Codice: F
field Codice: F00006
keys Escape
press Abbandona
close

# VAT is rounded on the row: a piece is 12,36 with it.
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
field Data: 31/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 100
fill-cell 1 Valore unitario: 10,13
field Totale con IVA: 1.235,86
picture movement-with-vat
keys Escape
press Abbandona
close

choose Magazzino > Inventario fisico
pick Foglio senza le giacenze: Sì
press Stampa
press Avvia
printed TAZ | Tazzine
not printed Giacenza
picture of page count-sheet-without-stock
close
close

quit
