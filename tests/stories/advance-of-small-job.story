# A small job has no order. Whoever sells its goods is asked whether they take off what was paid beforehand; what is left comes off
# the next ones.
today 31/03/2026
steps in words
    fill-cell 1 Descrizione: #
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 300
    keys F9 Return Return Escape
    see Confermato
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Vendite > Documenti di vendita
do new: FT
to-cell 1 Articolo
type #
keys Return
fill-cell 1 Descrizione: Acconto impianto
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 300
keys F9 Return Return Escape
see Confermato

do new: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
field Totale: 231,80
keys Ctrl+S
see L'acconto della fattura 1 del 31/03/2026 è ancora da scalare. È per questa vendita?
picture advance-of-small-job
press Sì
see Salvat
field Totale:

# A delivery note leaves its part to the month's invoice.
do new: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
see È per questa vendita?
press Sì
see Salvat
press Spese e acconti
field Prima fattura di acconto/Imponibile: 110,00

# Nothing is left.
do new: FT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvat
field Totale: 28,60

# Work that is done is no advance of other goods.
do new: FT
fill-cell 1 Articolo: #
do in words: 1° SAL, parziale
do new: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvat

# Haste takes nothing off.
do new: FT
fill-cell 1 Articolo: #
do in words: Acconto cucina
do new: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 3
keys Ctrl+S
see È per questa vendita?
keys Return
see Salvat
field Totale: 82,35

# Who takes it off in a row of his own isn't asked, nor does it come off the next goods.
do new: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: A dedurre acconto cucina
fill-cell 2 Quantità: -1
fill-cell 2 Prezzo: 300
keys Ctrl+S
see Salvat
do new: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvat
