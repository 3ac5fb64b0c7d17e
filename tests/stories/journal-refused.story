# An invoice is refused for one thing after another, corrected each time and saved; nothing typed is lost.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
# the date that was typed stays when the entry becomes an invoice, and then a general one again
keys Ctrl+N
fill Data:
see Questo campo è obbligatorio
type 12/03/2026
keys Return
keys Shift+Tab
type 01/04/2026
keys Return
see La data è nel futuro
keys Ctrl+Z
keys Return
type FA
keys Ctrl+2
field Data: 12/03/2026
focus Causale
fill Totale di controllo: 7
keys Ctrl+1
see che i due tipi hanno in comune
press Cambia tipo
field Data: 12/03/2026
focus Data
keys Ctrl+2
field Totale di controllo:
type 01/04/2026
keys Return
see La data è nel futuro
fill Data: 20/03/2026
type PAG
keys Return
see è di un altro tipo di registrazione
keys F4
see Fattura di acquisto
not see Pagamento
keys Escape
# nor does a name lead to another type's reasons; with the right type it is taken, and the mouse chooses that
type incasso
keys Tab
see è di un altro tipo di registrazione
click Tipo
click Generale
keys Tab
see Scegli – Causali contabili
keys Escape
keys Ctrl+2
type FA
keys Tab
field Causale: FA
fill Cliente/fornitore: C00001
see per gli acquisti serve un fornitore
fill Cliente/fornitore:
fill Documento n.: 7
fill Totale di controllo: 120
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 100
keys Ctrl+S
see non ha l'aliquota IVA
caret 1 Aliquota
type 22
keys Ctrl+S
see Indica il cliente o il fornitore
focus Cliente/fornitore
picture journal-refused
type F00005
keys Ctrl+S
see Il totale di controllo è diverso
keys Escape
focus Totale di controllo
type 122
keys Ctrl+S
see Salvato: Registrazione 1

# The same invoice a second time
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 7
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 50
fill-cell 1 Aliquota: 22
keys Ctrl+S
see già registrato
focus Documento n.
type 8
keys Ctrl+S
see Salvato: Registrazione 2

# An amount needs its account; a row with only a credit account is kept.
keys Ctrl+1
fill Causale: GIRO
fill-cell 1 Conto dare: 14.01.001
keys Ctrl+S
see Nessuna riga ha un importo
keys Escape
fill-cell 1 Conto dare: 31.03.004
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Dare: 5
fill-cell 1 Avere: 6
fill-cell 1 Conto avere:
keys Ctrl+S
see Indica il conto di questo importo
caret 1 Conto avere
fill-cell 1 Avere:
to-cell 2 Conto avere
# only accounts that an entry can name are offered
type 14
keys F4
see Scegli – Piano dei conti
keys Return Return
cell 2 Avere: 5,00
keys Ctrl+S
see Salvato: Registrazione 3
close
open GIRO
cell 2 Conto avere: 14.01.001
field Totale avere: 5,00
quit
