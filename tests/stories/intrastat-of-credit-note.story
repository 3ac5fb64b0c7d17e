# What a French customer brings back with a credit note isn't bought from him.
today 31/03/2026
begin in european
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00007
fill-cell 1 Articolo: MOKA
fill-cell 1 Quantità: 2
keys F9
keys Return Return Escape
see Confermato
choose Magazzino > Movimenti di magazzino
row 4: Café du Port
choose Contabilità > Genera Intrastat
pick Sezione: Acquisti
press Genera
press Avvia
see A questa merce manca la nomenclatura
keys Return
printed F00006 | MOKA
not printed C00007
