# Goods are delivered before a VAT code gets its new rate and name. Their invoice charges the former rate, and says so.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Aliquote IVA
open 22
press Modifica
fill Descrizione: IVA 24%
fill Aliquota %: 24
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
printed IVA 22% | 190,00 | 41,80
