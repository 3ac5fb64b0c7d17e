# Each shop has delivery notes of its own: an order leaves with those whose suffix its proposed type has.
today 12/03/2026
begin in counter
choose Vendite > Tipi di documento
keys Ctrl+N
fill Codice: DF
fill Descrizione: Documento di trasporto filiale
pick Documento: Documento di trasporto
fill Suffisso: F
keys Ctrl+S
see la merce di questi documenti resta in giacenza
keys Escape
fill Causale magazzino: VEN
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Evasione
field Evadi con: DT
keys Ctrl+S
see Salvato
# In the branch, whose invoices are FF
choose Archivi > Chiudi tutte le finestre
choose Vendite > Tipi di documento
keys Ctrl+N
fill Codice: FF
fill Descrizione: Fattura filiale
pick Documento: Fattura
fill Suffisso: /F
field Suffisso: F
fill Causale magazzino: VEN
fill Causale contabile: FV
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Documenti
fill Tipologia proposta: FF
press Salva
choose Ordini > Ordini clienti
keys Ctrl+N
press Evasione
field Evadi con: DF
