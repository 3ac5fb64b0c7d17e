# A public office finds a credit note by the invoice that it corrects, its order and its tender. A copy of the invoice knows them; of a typed one the person is asked which invoice it is.
today 19/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
press Cliente
fill Causale contabile: FVSP
press Riferimenti
fill Vostro ordine: DET-41
fill Tracciabilità: CIG:Z1A2B3C4D5
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
keys F11
see Nel file manca la fattura che questa nota di credito corregge
picture credited-office
keys Return
not written IT*.xml: <DatiFattureCollegate>
press Modifica
press Riferimenti
fill Riferimento 1: Fattura 1 del 19/03/2026
press Fattura elettronica
not see manca
keys Return
written IT*.xml: <TipoDocumento>TD04<
written IT*.xml: <DatiFattureCollegate>
written IT*.xml: <IdDocumento>1<
written IT*.xml: <IdDocumento>DET-41<
written IT*.xml: <CodiceCIG>Z1A2B3C4D5<
press Riferimenti
fill Vostro ordine: Ord. DET-41
press Fattura elettronica
keys Return
written IT*.xml: <IdDocumento>Ord. DET-41<
written IT*.xml: <CodiceCIG>Z1A2B3C4D5<
keys Ctrl+S
see Salvato

# One note credits the invoices of two orders: the order that it names has its own tender, and the reverse.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Cliente
fill Causale contabile: FVSP
press Riferimenti
fill Vostro ordine: DET-42
fill Tracciabilità: CIG:Z9Y8X7W6V5
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Riferimenti
fill Riferimento 1: Fattura 1 del 19/03/2026
fill Riferimento 2: Fattura 2 del 19/03/2026
fill Vostro ordine: DET-42
keys F9 Return Return Escape
see Confermato
keys F11 Return
written IT*.xml: <IdDocumento>DET-42<
written IT*.xml: <CodiceCIG>Z9Y8X7W6V5<
press Modifica
press Riferimenti
fill Vostro ordine:
fill Tracciabilità: CIG Z9Y8X7W6V5
press Fattura elettronica
keys Return
written IT*.xml: <IdDocumento>DET-42<
written IT*.xml: <CodiceCIG>Z9Y8X7W6V5<
