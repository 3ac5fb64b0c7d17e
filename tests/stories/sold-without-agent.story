# Goods that were sold before the customer had an agent cost today's one nothing when they come back, also where commissions are the articles'. Who names him in
# the credit note means him.
today 31/03/2026
steps document
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
steps issue
    keys F9 Return Return Escape
    see Confermato
steps commissions
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Elaborazioni > Genera le provvigioni
    press Genera
    press Avvia
    keys Return
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Stampe > Elenco delle provvigioni
    press Stampa
    press Avvia
begin in represented
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Provvigioni: dall'articolo
press Salva
close
choose Magazzino > Articoli
open MAC
press Modifica
press Vendita
fill Provvigione %: 5
keys Ctrl+S
see Salvat
do document: FT
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
do issue
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open C00001
press Modifica
press Condizioni
fill Agente: A1
keys Ctrl+S
see Salvat
do document: NC
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
do issue
do commissions
printed Totale A1 | -190,00 | 0,00 | 0,00
do document: NC
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
fill Agente:
fill Agente: A1
keys Ctrl+S
press Salva così
do issue
do commissions
printed Totale A1 | -9,50

# Another piece for a faulty one earns him nothing either, whatever else is typed on its rows.
do document: FT
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: -1
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 1 IVA: 10
cell 2 IVA: 10
to-cell 2 Quantità
press Dettagli…
field Agente:
field Provvigione %:
