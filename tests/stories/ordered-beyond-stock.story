# An order gives only what is in stock. Who types more has said which goods they are, and isn't asked whether the others are ordered too.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Ordini
pick Evadi solo ciò che è in giacenza: Sì
press Salva
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 9
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 8
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
cell 1 Prezzo: 170,00
cell 2 Prezzo: 190,00
do show: Vendite > Documenti di vendita
row 1: DT
press Elimina
press Elimina
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: VEN
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 8
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
