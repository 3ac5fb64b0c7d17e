# More was invoiced in advance than the goods are worth, or than are still wanted: what is left is told once.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
steps close
    choose Archivi > Chiudi tutte le finestre
steps advance
    do close
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: #
    keys F9 Return Return Escape
steps order
    do close
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    press Spese e acconti
do advance: 300
do order: 1
fill Prima fattura di acconto/Numero interno: 1
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
field Totale:
keys F9 Return Return Escape
see Da scalare o rimborsare: acconto 1, 134,20
do advance: 300
do order: 3
fill Prima fattura di acconto/Numero interno: 3
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
not see Da scalare o rimborsare
do close
choose Ordini > Ordini clienti
open 695,40
press Modifica
fill-cell 1 Non evadibile: 2
keys Ctrl+S
see Evaso
see acconto 3, 134,20
press Modifica
press Riferimenti
fill Annotazioni: due pezzi in meno
keys Ctrl+S
not see Da scalare o rimborsare
# An order that was paid whole in advance and leaves in parts owes nobody the cent that their VAT is rounded by.
do advance: 100,02
do order: 3
press Righe
fill-cell 1 Prezzo: 33,34
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 5
keys F9 Return Escape
steps part
    keys F6
    press Evadi
    fill Tipo: FT
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
do part
keys Escape
do part
keys Escape
do part
field Totale:
not see Da scalare o rimborsare
# An order in dollars leaves euro of an invoice in euro.
do close
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
do advance: 100
do order: 1
press Cliente
fill Valuta: US
press Ricalcola
press Righe
fill-cell 1 Prezzo: 50
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 9
keys F9 Return Escape
do part
see acconto 9, 73,20
# Two orders that share an invoice and an advance have its rest once.
do advance: 800
do order: 1
fill Prima fattura di acconto/Numero interno: 11
keys F9 Return Escape
do order: 2
fill Prima fattura di acconto/Numero interno: 11
keys F9 Return Escape
do close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 5
fill Da ordine n.: 6
keys F9 Return Return Escape
see Da scalare o rimborsare: acconto 11, 280,60
not see 280,60 ·
# Who writes no orders reads it after the invoice that has named the advance.
do advance: 300
do close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 13
keys F9
press Salva così
keys Return Return Escape
see Da scalare o rimborsare: acconto 13, 134,20
# Two advances of one order stand in the line whole.
do advance: 300
do advance: 2300
do order: 1
fill Prima fattura di acconto/Numero interno: 15
fill Seconda fattura di acconto/Numero interno: 16
keys F9 Return Escape
do part
see acconto 15, 134,20 · acconto 16, 2.806,00
picture two-advances
# All comes back: the invoice had taken them off, so its credit note leaves them free again.
keys Ctrl+D
fill Tipo: NC
keys F9 Return Return Escape
see acconto 15, 366,00 · acconto 16, 2.806,00
