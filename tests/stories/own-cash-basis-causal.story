# A firm makes a causal for what its second bank collects on a cash basis, and says no more than that: it settles invoices, and their VAT falls due.
today 31/03/2026
begin in emilia
choose Contabilità > Causali contabili
keys Ctrl+N
fill Codice: ICC2
fill Descrizione: Incasso per cassa seconda banca
pick Gestione IVA: Incasso per cassa
field Partite: Diminuisce
press Conti proposti
fill Dare 1: 14.01.002
keys Ctrl+S
see Salvato ICC2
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
fill Causale: ICC2
fill-cell 1 Conto avere: C00002
cell 1 Partita: 261
cell 1 Avere: 1.220,00
field IVA esigibile: 220,00
keys Ctrl+S
see Salvato: Registrazione 2
