# A customer's own machine came in for repair: it goes back without a price, the hours on the same note are asked for.
today 31/03/2026
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: TERU
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
field Totale:
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 2
field Totale: 83,20
to-cell 2 Quantità
keys F8
fill Conto: 40.01.001
keys Return
# A new one is sold at its price, also where the reason is corrected afterwards.
fill Causale: VEN
keys Return
field Totale: 315,00
fill Causale: TERU
keys Return
field Totale: 83,20
# Nor does a corrected customer bring the machine's price.
keys Ctrl+S
see Salvato
press Modifica
fill Cliente: C00001
fill Cliente: C00002
field Totale: 83,20
press Cliente
field Da fatturare: Sì
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
printed Totale | 83,20 €
press Crea le fatture
see Fatture create: 1
press OK
# Its copy as an invoice takes no machine of ours out of stock.
choose Vendite > Documenti di vendita
open DT
keys Ctrl+D
fill Tipo: FT
see La merce del cliente è tornata con il DdT
field Causale:
field Totale: 83,20
# Nor does it where the customer was named last; another one's goods leave.
fill Cliente: C00001
keys Return
field Causale: VEN
fill Cliente: C00002
keys Return
see La merce del cliente è tornata con il DdT
field Causale:
