# An advance of which only the amount is typed comes off the office's file without the name of an invoice that isn't there.
today 20/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill Tipo: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
press Spese e acconti
fill Prima fattura di acconto/Imponibile: 100
fill Prima fattura di acconto/Aliquota: 22
press Cliente
fill Causale contabile: FVSP
keys F9 Return Return Escape
keys F11
see E' stato generato il file
keys Return
written IT*.xml: <Descrizione>Acconti già fatturati<
written IT*.xml: <PrezzoTotale>-100.00<
not written IT*.xml: <DatiFattureCollegate>
not written IT*.xml: 0000-00-00
