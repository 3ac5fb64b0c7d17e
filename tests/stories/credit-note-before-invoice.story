# A credit note was written before the invoice whose VAT waits for its money: its confirmation asks about that VAT.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: NC
fill Data: 25/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill Data: 10/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
press Cliente
fill Causale contabile: FVC
press Righe
keys F9 Return Return Escape
see Confermato
close

open 25/03/2026
keys F9
see rende subito la sua IVA
keys Escape
see Da confermare
press Modifica
press Cliente
fill Causale contabile: NCVF
fill Partita: 261
keys F9 Return
see Nota di credito 1/NC a Hotel Gabbiano: confermi?
keys Return Escape
see Confermato
close

# Whoever has just answered it isn't asked again.
keys Ctrl+N
fill Cliente: C00002
fill Tipo: NC
fill Data: 26/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9
see rende subito la sua IVA
press Continua
press Salva così
keys Return
see Nota di credito 2/NC a Hotel Gabbiano: confermi?
keys Return Escape
see Confermato
