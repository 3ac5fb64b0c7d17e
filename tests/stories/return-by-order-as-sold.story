# What comes back has the VAT code and the agent that it was sold with, also where an order had announced it. Who names an agent in the order means him.
today 20/03/2026
steps ordered return
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00006
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: -1
steps credit note for order
    keys F9 Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: NC
    fill Da ordine n.: #
begin in represented
choose Vendite > Agenti
keys Ctrl+N
fill Codice: A2
fill Ragione sociale: Luca Riva
fill Provvigione %: 8
keys Ctrl+S
see Salvat
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
press Cliente
fill Agente: A2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Forno Neri
press Modifica
press Condizioni
fill Aliquota IVA: N3.1
keys Ctrl+S
see Salvat
do ordered return
do credit note for order: 1
cell 1 IVA: 22
to-cell 1 Quantità
press Dettagli…
field Agente: A2
field Provvigione %: 8,00
press Annulla
keys Ctrl+S
see Salvato
do ordered return
press Cliente
fill Agente: A1
do credit note for order: 2
to-cell 1 Quantità
press Dettagli…
field Agente: A1
press Annulla
fill Tipo: FT
fill Tipo: NC
to-cell 1 Quantità
press Dettagli…
field Agente: A1
