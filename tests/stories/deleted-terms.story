# A VAT code or terms of payment that somebody deletes under an open invoice are refused at its save.
today 31/03/2026
begin in counter
choose Contabilità > Aliquote IVA
keys Ctrl+N
fill Codice: 5X
fill Descrizione: IVA 5%
fill Aliquota %: 5
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 IVA: 5X
field Totale: 399,00
choose Contabilità > Aliquote IVA
type 5X
press Elimina
press Elimina
close
keys F9
see Questo codice non è in tabella
fill-cell 1 IVA: 22
field Totale: 463,60
keys Ctrl+S
see Salvato
close

choose Contabilità > Condizioni di pagamento
keys Ctrl+N
fill Codice: P77
fill Descrizione: Due rate
fill Numero di rate: 2
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill Pagamento: P77
choose Contabilità > Condizioni di pagamento
type P77
press Elimina
press Elimina
close
keys F9
see Questo codice non è in tabella
