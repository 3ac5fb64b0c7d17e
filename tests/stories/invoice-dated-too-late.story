# An invoice of March was dated in April by a slip, and so the next one, too. Both get their own day, as their entries do, and the one
# after them may be of the day after.
today 02/04/2026
begin in counter
steps shut
    choose Archivi > Chiudi tutte le finestre
steps invoice of
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill Data: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 4
    keys F9 Return Return Escape
    see Confermato
    do shut
steps correct to
    press Modifica
    keys Ctrl+*
    fill Data: #
    keys Ctrl+S
    see Cambiato solo nel documento: data.
    keys Return
    see Salvato
    do shut
do invoice of: 02/04/2026
do invoice of: 02/04/2026
choose Vendite > Documenti di vendita
keys End Return
do correct to: 31/03/2026
choose Vendite > Documenti di vendita
keys Home Return
do correct to: 29/03/2026
choose Magazzino > Movimenti di magazzino
row 2: 29/03/2026 Gabbiano
row 3: 31/03/2026 Gabbiano
do shut
do invoice of: 01/04/2026
choose Vendite > Documenti di vendita
row 3: 01/04/2026 FT 3
