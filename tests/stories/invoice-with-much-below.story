# An invoice with many VAT codes, notes and instalments closes on two pages: on one, its notes lay over the VAT.
today 12/03/2026
begin in counter
choose Contabilità > Condizioni di pagamento
keys Ctrl+N
fill Codice: P12
fill Descrizione: Dodici rate
fill Numero di rate: 12
keys Ctrl+S Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Pagamento: P12
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 IVA: 22
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 2
fill-cell 2 IVA: 10
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 3
fill-cell 3 IVA: 5
fill-cell 4 Articolo: TAZ
fill-cell 4 Quantità: 4
fill-cell 4 IVA: 4
fill-cell 5 Articolo: TAZ
fill-cell 5 Quantità: 5
fill-cell 5 IVA: N1
fill-cell 6 Articolo: TAZ
fill-cell 6 Quantità: 6
fill-cell 6 IVA: N4
fill-cell 7 Articolo: TAZ
fill-cell 7 Quantità: 7
fill-cell 7 IVA: N2.2
fill-cell 8 Articolo: TAZ
fill-cell 8 Quantità: 8
fill-cell 8 IVA: N3.1
press Destinazione e trasporto
fill Aspetto dei beni: Scatole
fill Colli: 12
fill Peso: 125
fill Volume: 2
fill Nome del vettore: Autotrasporti Dall'Aglio
fill Porto: Franco
press Riferimenti
fill Vostro ordine: 123
fill Riferimento 1: Ing. Neri
fill Annotazioni: Consegnare al mattino
press Righe
keys F9 Return Return
printed pages 2
printed Operazione con IVA a esigibilità immediata
printed IVA 22% | 22,50 | 4,95
not printed Operazione con IVA a esigibilità immediata | 22,50
picture of page invoice-with-much-below
