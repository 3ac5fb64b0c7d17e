# Who varies the prices from C to N means codes, and not the one article whose name begins with C. A longer name is a name.
today 12/03/2026
begin in counter
choose Magazzino > Variazione dei prezzi
pick Prezzo: Di vendita
fill Variazione: 100
fill Articolo da: c
field Articolo da: C
fill a: n
press Varia
see Articoli da C a N
press Avvia
see Prezzi variati: 1.
keys Return
fill Articolo da: zucc
field Articolo da: ZUC
