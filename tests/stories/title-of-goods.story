# The title of some goods leaves with the first of them, not with the article above it, also where they are chosen by hand.
today 10/02/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: #
fill-cell 3 Articolo: #
fill-cell 3 Descrizione: Per la cucina
fill-cell 4 Articolo: TAZ
fill-cell 4 Quantità: 2
fill-cell 5 Articolo: ZUC
fill-cell 5 Quantità: 2
keys F9 Return Escape F6
keys Down Space Down Down Down Space
picture title-of-goods
press Evadi
see Per la cucina
see Zucchero
not see Tazzine
not see Macinacaffè
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open 10/02
keys F6 Down Down Down Down Space
press Evadi
see Macinacaffè
not see Per la cucina
