# A public office whose code comes onto its card after the invoice: who writes the file is told that the office pays no VAT to us.
today 12/03/2026
begin in counter
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: C
fill Ragione sociale: Azienda USL
fill Indirizzo: Viale Settembrini 2
fill Località: Rimini
fill CAP: 47923
fill Provincia: RN
fill Partita IVA: 09876500118
fill Codice fiscale: 09876500118
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: Azienda USL
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Confermato
keys F11
see Manca il Codice ufficio
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Azienda USL
press Modifica
fill Codice ufficio: UFABC1
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Azienda USL
keys F11
see scissione dei pagamenti
picture office-code-later
keys Escape
not see E' stato generato
keys F11
press Genera
see E' stato generato
