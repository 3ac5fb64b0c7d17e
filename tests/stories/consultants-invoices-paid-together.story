# One transfer pays two invoices of a lawyer, and names neither. Whoever marks their fees by hand has them follow it, too.
today 15/04/2026
begin in professionals
steps bill
    fill Causale: FA
    fill Cliente/fornitore: F00010
    fill Documento n.: #
    fill-cell 1 Conto: 31.03.001
    fill-cell 1 Imponibile: 500
    fill-cell 1 Aliquota: 22
    keys Ctrl+S Return Ctrl+S
    see Salvat
steps paid
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Compensi a terzi
    keys Home Return
    field Pagato il: #
    press Successivo
    field Pagato il: #
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Prima nota
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 05/02/2026
do bill: 5
fill Data: 06/02/2026
do bill: 6
keys Ctrl+1
fill Data: 28/02/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
fill-cell 1 Dare: 1020
keys Ctrl+S
press Continua
press Paga i compensi
fill-cell 1 Pagato: Sì
fill-cell 2 Pagato: Sì
keys Ctrl+S
see Salvato: Registrazione 3
do paid: 28/02/2026

# The bank paid in March: so the tax is due in April.
open PAG
press Modifica
fill Data: 03/03/2026
keys Ctrl+S
see Salvato
do paid: 03/03/2026

# It was another's money
keys End
press Elimina
press Elimina
do paid:
