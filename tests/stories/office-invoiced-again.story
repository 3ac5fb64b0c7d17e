# A public office splits the payment: who has said so on its first document isn't asked about the next ones.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill Tipo: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
fill Causale contabile: FVSP
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
field Causale contabile: FVSP
keys Ctrl+S
open Altra merce
see Salvato
keys Ctrl+N
fill Cliente: C00003
fill Tipo: NC
press Cliente
field Causale contabile: NCSP
press Righe
fill Cliente: C00002
press Cliente
field Causale contabile: NCV
keys Escape
press Abbandona
# Other customers split it too, where somebody says so
keys Ctrl+N
press Cliente
fill Causale contabile: FVSP
press Righe
fill Cliente: C00002
press Cliente
field Causale contabile: FVSP
