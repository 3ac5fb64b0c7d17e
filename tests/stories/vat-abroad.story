# Who is abroad neither pays nor asks for Italian VAT, and whoever enters an invoice with it is told. His card says it
# where he is registered here. An Italian supplier among the purchases in the Union would be paid without his VAT.
today 10/02/2026
steps party
    choose Archivi > Chiudi tutte le finestre
    choose Archivi > Clienti e fornitori
    keys Ctrl+N
    fill Codice: #
steps entry
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+2
    fill Causale: #
steps line
    fill-cell 1 Conto: #
    fill-cell 1 Imponibile: 2000
    fill-cell 1 Aliquota: 22
    keys Ctrl+S
begin in counter
choose Archivi > Clienti e fornitori
do party: F
fill Ragione sociale: Seidenweberei Thun
pick Nazione: Svizzera
keys Ctrl+S
see Salvat
do party: C
fill Ragione sociale: Svetila Maribor
pick Nazione: Slovenia
fill Partita IVA: 50223054
keys Ctrl+S
see Salvat

do entry: FA
fill Cliente/fornitore: Seidenweberei
fill Documento n.: 55
do line: 30.01.001
see Il fornitore è fuori dall'Unione europea
picture vat-abroad
keys Return
not see Salvato
fill-cell 1 Aliquota: N2.1
keys Ctrl+S
see Salvato
do entry: FV
fill Cliente/fornitore: Svetila
fill Documento n.: 12
do line: 40.01.001
see non paga l'IVA italiana
press Salva così
see Salvato
close
open Svetila
press Modifica
fill-cell 1 Descrizione: Lampade
keys Ctrl+S
see Salvato

choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Seidenweberei
press Modifica
press Condizioni
fill Aliquota IVA: 22
keys Ctrl+S
do entry: FA
fill Cliente/fornitore: Seidenweberei
fill Documento n.: 56
do line: 30.01.001
see Salvato

choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+3
fill Causale: FAUE
fill Cliente/fornitore: F00004
see Per la sua scheda il fornitore è italiano
picture italian-as-eu
press Continua
keys Ctrl+2
field Cliente/fornitore: F00004
fill Causale: FA
fill Documento n.: 900
do line: 30.01.001
see Salvato

# Nor is a Swiss weaver in the Union, though that card alone takes his francs.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+3
fill Causale: FAUE
fill Cliente/fornitore: Seidenweberei
see qui l'acquisto risulta intra UE
picture swiss-as-eu
press Continua
keys Ctrl+2
field Cliente/fornitore: F00006
fill Causale: FAAU
fill Documento n.: 57
fill Data documento: 09/02/2026
do line: 31.01.001
see Salvato
