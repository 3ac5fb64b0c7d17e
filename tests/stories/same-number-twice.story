# Two types of invoice count from 1: the second invoice is refused, and the message leads out.
today 12/03/2026
begin in counter
choose Vendite > Tipi di documento
keys Ctrl+N
fill Codice: FX
fill Descrizione: Fattura bis
pick Documento: Fattura
fill Causale magazzino: VEN
fill Causale contabile: FV
keys Ctrl+S
see Un altro tipo numera già fatture
press Continua
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 1
keys F9
open Altra merce
keys Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: FX
fill Cliente: C00001
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 1
keys F9
open Altra merce
keys Return Return
see ha già un documento con questo numero
picture refused
press OK
see Da confermare
not see Stampa
choose Vendite > Tipi di documento
open Fattura bis
press Modifica
fill Suffisso: B
keys Ctrl+S
close
close
keys F9 Return Return Escape
see Fattura 1/B
see Confermato

# The type that counts for the invoices stays: without it they would begin anew.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Tipi di documento
open Numerazione di fatture
keys Escape Delete
see ricomincerebbero da 1
keys Return
see Numerazione di fatture
quit
