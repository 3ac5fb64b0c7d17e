# A repair is typed without a look at the screen: half an hour, a part, and a call-out that no article stands for.
today 31/01/2026
begin in emilia
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: MAN
fill Descrizione: Manodopera
fill Unità di misura: H
fill Prezzo: 35
pick A magazzino: No
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
to-cell 1 Articolo
type man
hurry Return 0 , 5 Return m a n Return 2 Return # Return
type Diritto di chiamata
hurry Return 1 Return 3 0 Return
cell 1 Quantità: 0,5
cell 2 Quantità: 2
cell 3 IVA: 22
field Merce: 117,50
field Totale: 143,35
