# Hotel Gabbiano sends his declaration of intent after his invoice was drafted: whoever takes the draft up again is asked about its VAT.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps exempt by
    do show: Archivi > Clienti e fornitori
    open Gabbiano
    press Modifica
    press Condizioni
    fill Aliquota IVA: #
    keys Ctrl+S
steps draft of
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: FT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    fill-cell 2 Articolo: ZUC
    fill-cell 2 Quantità: 1
    fill-cell 2 IVA: 4
    keys Ctrl+S
    see Salvato
begin in counter
choose Vendite > Zone
do draft of: 1
do draft of: 2
do exempt by: N3.5

do show: Vendite > Documenti di vendita
open 258,84
cell 1 IVA: 22
keys F9
see l'IVA proposta è cambiata
see Macinacaffè, da 22 a N3.5
not see Zucchero, 
picture vat-of-a-draft
keys Return Return
see confermi
keys Return
printed Totale | 217,04 €
keys Escape
see Confermato

# Who leaves it isn't asked again.
do show: Vendite > Documenti di vendita
open 490,64
press Modifica
see Macinacaffè, da 22 a N3.5
keys Escape
cell 1 IVA: 22
keys Ctrl+S
see Salvato
keys F9 Return
see confermi
keys Return
printed Totale | 490,64 €

# Nobody is asked row by row when many drafts are printed at once: they are named.
do exempt by:
do draft of: 3
do exempt by: N3.5
do show: Vendite > Fatturazione differita e stampa in serie
pick Lavoro: Stampa in serie
fill Tipo da stampare: FT
press Stampa
see l'IVA proposta è cambiata
see Hotel Gabbiano, numero interno 3
press Annulla

# His order's goods follow, too, but for what was typed there.
do exempt by:
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
fill-cell 2 IVA: 10
keys F9 Return Escape
keys F6
press Evadi
keys Ctrl+S
see Salvato
do exempt by: N3.5
do show: Vendite > Documenti di vendita
open 256,55
press Modifica
see Macinacaffè, da 22 a N3.5
not see Tazzine, da
keys Return
cell 1 IVA: N3.5
cell 2 IVA: 10
keys Ctrl+S
see Salvato
quit
