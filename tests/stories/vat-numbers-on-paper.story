# VAT numbers are typed as they stand on paper, with their country's letters and in groups: none loses a digit.
today 20/01/2026
steps number
    press Anagrafica
    fill Partita IVA: #
begin in emilia
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: F
fill Ragione sociale: Chateau Latour
pick Nazione: Francia
do number: FR40303265045
field Partita IVA: 40303265045
do number: fr 40 303 265 045
field Partita IVA: 40303265045
do number: 40303265045
field Partita IVA: 40303265045
pick Nazione: Olanda (Paesi Bassi)
do number: NL123456789B01
field Partita IVA: 123456789B01
pick Nazione: Slovenia
do number: SI50223054
field Partita IVA: 50223054
# A number of the same letters as another country's stays as it is.
do number: DE50223054
field Partita IVA: DE50223054
# Its letters go also where the country is chosen afterwards.
pick Nazione: Germania
field Partita IVA: 50223054
do number: DE811907980
press Condizioni
fill Pagamento: BB30
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Chateau Latour
field Partita IVA: 811907980
choose Archivi > Chiudi tutte le finestre
# An Italian one, in groups that just fit the field or don't; a tax code likewise.
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Bar Uno
fill Partita IVA: 091 427 003 51
field Partita IVA: 09142700351
fill Partita IVA: 0914270 0351
field Partita IVA: 09142700351
fill Codice fiscale: RSS MRA 80A01 H501U
field Codice fiscale: RSSMRA80A01H501U
fill Codice fiscale: 0914270 0351
field Codice fiscale: 09142700351
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
# So it is where it is typed on one invoice alone.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
press Cliente
fill Partita IVA: FR40303265045
field Partita IVA: 40303265045
fill Partita IVA: NL 123456789 B01
field Partita IVA: 123456789B01
fill Partita IVA: IT 09235810349
field Partita IVA: 09235810349
fill Partita IVA: BE 0123456789
not see È più lungo del campo
field Partita IVA: BE0123456789
