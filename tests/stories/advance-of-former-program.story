# An open order's advance was invoiced before the firm began with this program: it has the VAT code of its goods, and comes off them once.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
steps order
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    fill-cell 1 Prezzo: 1000
steps advance
    press Spese e acconti
    fill Prima fattura di acconto/Imponibile: #
steps invoice
    keys F6
    press Evadi
    fill Tipo: FT
do order
do advance: 1500
field Prima fattura di acconto/Aliquota: 22
field Prima fattura di acconto/Imposta: 330,00
field Resta da pagare: 610,00
keys F9 Return Escape
do invoice
field Totale: 610,00
fill-cell 1 Quantità: 1
field Totale:
keys F9 Return Return Escape
keys Escape
do invoice
field Totale: 610,00
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti

# The goods of a stored order get another code: the advance goes with them.
do order
do advance: 600
keys F9 Return Escape
press Modifica
press Righe
fill-cell 1 IVA: 10
press Spese e acconti
field Prima fattura di acconto/Aliquota: 10
field Prima fattura di acconto/Imposta: 132,00
keys Ctrl+S
see Salvato
keys Escape

# It may be typed before the goods, and follows them until somebody types its code or its VAT.
keys Ctrl+N
fill Cliente: C00002
do advance: 100
field Prima fattura di acconto/Aliquota:
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 20
press Spese e acconti
field Prima fattura di acconto/Aliquota: 10
field Prima fattura di acconto/Imposta: 10,00
fill Prima fattura di acconto/Imposta: 22
field Prima fattura di acconto/Aliquota: 22
fill Prima fattura di acconto/Imponibile: 150
field Prima fattura di acconto/Imposta: 33,00
press Righe
fill-cell 1 IVA: N3.5
fill-cell 2 IVA: N3.5
press Spese e acconti
field Prima fattura di acconto/Aliquota: N3.5
fill Prima fattura di acconto/Aliquota: 22
press Righe
fill-cell 1 Quantità: 2
press Spese e acconti
field Prima fattura di acconto/Aliquota: 22
keys Escape
press Abbandona

# In dollars, and to a customer without VAT: what anybody leaves blank there is no reason to keep his money.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Valuta: US
fill Aliquota IVA: N3.1
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
do order
do advance: 600
field Prima fattura di acconto/Aliquota: N3.1
field Resta da pagare: 1.400,00
keys F9 Return Escape
do invoice
field Totale: 1.400,00
keys F9 Return Return Escape
not see Da scalare

# An invoice that is typed by hand takes it off as well.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 100
press Spese e acconti
fill Prima fattura di acconto/Imponibile: 300
field Prima fattura di acconto/Imposta: 66,00
field Totale: 854,00
press Righe
fill-cell 1 Quantità: 2
field Totale:
fill-cell 1 Quantità: 10
field Totale: 854,00
