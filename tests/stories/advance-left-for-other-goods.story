# He has paid for a kitchen that comes in months, and buys cups meanwhile. Whoever says once that the advance isn't for them is asked again for a
# bigger sale, which may be the kitchen, or once something of the advance has gone.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps save cups
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
begin in counter
choose Vendite > Documenti di vendita
do new: FT
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto cucina
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 1000
fill-cell 1 IVA: 22
keys F9 Return Return Escape
see Confermato

do new: FT
do save cups: 3
see È per questa vendita?
press No
see Salvat
do new: FT
do save cups: 2
see Salvat
do new: DT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvat

do new: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys Ctrl+S
see È per questa vendita?
press Sì
see Salvat
field Totale:
do new: FT
do save cups: 4
see È per questa vendita?
press No
see Salvat
do new: FT
do save cups: 1
see Salvat

# Of two sales that are worth as much as what is left of it, it may be for the smaller one.
do new: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys Ctrl+S
see È per questa vendita?
press No
see Salvat
do new: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys Ctrl+S
see È per questa vendita?
press No
see Salvat
