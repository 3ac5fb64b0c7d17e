# A firm makes a causal for what arrives at its second bank, and leaves "Partite: Nessuna": the VAT of an invoice on a cash basis would never fall due. Norvo asks.
today 31/03/2026
begin in emilia
choose Contabilità > Causali contabili
keys Ctrl+N
fill Codice: IB2
fill Descrizione: Incasso seconda banca
press Conti proposti
fill Dare 1: 14.01.002
keys Ctrl+S
see Salvato IB2
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FVC
fill Cliente/fornitore: C00002
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato: Registrazione 1
keys Ctrl+1
fill Causale: IB2
fill-cell 1 Conto avere: C00002
fill-cell 1 Dare: 1220
fill-cell 1 Avere: 1220
keys Ctrl+S
see questa causale non muove le partite
keys Escape

# With one that does, the VAT falls due
fill Causale: INC
fill-cell 1 Partita: 261
fill-cell 1 Dare: 1220
fill-cell 1 Avere: 1220
keys Ctrl+S
see Salvato: Registrazione 2
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
press Stampa
press Avvia
printed IVA da versare | 220,00
