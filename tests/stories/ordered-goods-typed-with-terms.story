# Ordered goods that are typed without their order come with all that was agreed for them: no second question, and the same invoice as if the order had been named.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps type
    keys Ctrl+N
    fill Cliente: C00003
    fill Tipo: DT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Ordini
pick Evadi solo ciò che è in giacenza: Sì
press Salva
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
fill-cell 1 Prezzo: 170
fill Sconto: 5
fill Vostro ordine: DET-41
press Cliente
fill Codice ufficio: BIBL01
press Riferimenti
fill Tracciabilità: CIG:Z1A2B3C4D5
press Spese e acconti
fill Trasporto: 30
fill Caparra: 100
keys F9 Return Escape
see Confermato

# All that is in stock.
do show: Vendite > Documenti di vendita
do type: 6
keys Ctrl+S
row 1: Ordinata Ordine 1 del 31/03/2026: MAC
keys Return
press Salva così
see Salvato
cell 1 Prezzo: 170,00
field Sconto: 5
field Merce: 969,00
field Spese: 30,00
press Cliente
field Codice ufficio: BIBL01
press Spese e acconti
field Caparra: 100,00
press Riferimenti
field Vostro ordine: DET-41
field Tracciabilità: CIG:Z1A2B3C4D5

# A load has its order's transport.
do show: Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00005
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 60
fill-cell 1 Prezzo: 10
press Fornitore
fill Trasporto: 40
keys F9 Return Escape
see Confermato
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 60
keys Ctrl+S
row 1: Ordinata TAZ
keys Return
see Salvato
press Precedente
press Altri dati
field Spese di trasporto: 40,00
