# A small job has no order. Whoever sells its goods is asked whether they take off what was paid beforehand; what is left comes off
# the next ones.
today 31/03/2026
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
see L'acconto della fattura 1 del 31/03/2026 è ancora da scalare. È per questa merce?
picture advance-of-small-job
keys Return
see Salvat
field Totale:

# A delivery note leaves its part to the month's invoice.
do new: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
see È per questa merce?
keys Return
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
