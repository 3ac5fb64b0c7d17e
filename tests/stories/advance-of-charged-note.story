# A delivery note has taken off what was paid beforehand. An invoice that charges the note in its own price takes that off in its
# place, and the customer pays it once.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps in words
    fill-cell 1 Descrizione: #
    fill-cell 1 Quantità: 1
    fill-cell 1 IVA: 22
begin in counter
choose Vendite > Documenti di vendita

do new: FT
fill-cell 1 Articolo: #
do in words: Acconto impianto
fill-cell 1 Prezzo: 700
keys F9 Return Return Escape
see Confermato
do new: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
see È per questa vendita?
press Sì
see Salvat
press Spese e acconti
field Prima fattura di acconto/Imponibile: 700,00
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill-cell 1 Articolo: #
do in words: Impianto a corpo
fill-cell 1 Prezzo: 1000
field Totale: 1.220,00
keys Ctrl+S
see Fa parte di questo lavoro
press Sì
see Salvat
field Totale: 366,00

# The next delivery is a copy of the note, and has yet to be invoiced.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open DT
keys Ctrl+D
press Cliente
field Da fatturare: Sì
choose Archivi > Chiudi tutte le finestre
press Abbandona

# Opened again it is the same, and nothing is left for other goods.
choose Vendite > Documenti di vendita
open 366,00
field Totale: 366,00
do new: FT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvat
field Totale: 28,60

# Without that invoice the note has it again. A save that is given up leaves it there.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 366,00
close
press Elimina
press Elimina
choose Vendite > Documenti di vendita
do new: FT
fill-cell 1 Articolo: #
do in words: Impianto a corpo
fill-cell 1 Prezzo: 1000
fill-cell 1 IVA:
keys Ctrl+S
see Fa parte di questo lavoro
press Sì
see Nessuna riga ha l'aliquota IVA di un acconto
press Annulla
fill-cell 1 IVA: 22
field Totale: 1.220,00
keys Ctrl+S
see Fa parte di questo lavoro
press Sì
see Salvat
field Totale: 366,00
