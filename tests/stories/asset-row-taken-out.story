# An invoice of two vans loses one: its row is taken out of the assets' window, and the register loses it too.
today 31/12/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 06/03/2026
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 91
fill-cell 1 Conto: 02.01.006
fill-cell 1 Imponibile: 7300
fill-cell 1 Aliquota: 22
fill-cell 2 Conto: 02.01.006
fill-cell 2 Imponibile: 2450
fill-cell 2 Aliquota: 22
keys Ctrl+S
keys Return
fill-cell 1 Descrizione: Furgone
fill-cell 1 Categoria: AM
fill-cell 2 Categoria: AM
keys Ctrl+S
see Questo campo è obbligatorio
fill-cell 2 Descrizione: Gru
keys Ctrl+S
see Salvato: Registrazione 1
close

open 91
press Modifica
to-cell 1 Conto
keys Ctrl+E
keys Ctrl+S
to-cell 1 Azione
keys Ctrl+E
keys Ctrl+S
see Salvato: Registrazione 1
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
rows 1
row 1: Gru

# It was a credit note: nothing was bought, and what goes back is asked for.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open 91
press Modifica
fill Causale: NCA
keys Ctrl+S
see usa un conto di cespiti
press Niente
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
rows 0

# A van and its fittings are one asset: the second row stays in the window without amount and category.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/04/2026
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 92
fill-cell 1 Conto: 02.01.006
fill-cell 1 Imponibile: 7300
fill-cell 1 Aliquota: 22
fill-cell 2 Conto: 02.01.006
fill-cell 2 Imponibile: 2450
fill-cell 2 Aliquota: 22
keys Ctrl+S
keys Return
fill-cell 1 Descrizione: Furgone allestito
fill-cell 1 Categoria: AM
fill-cell 1 Importo: 9750
fill-cell 2 Importo: 0
keys Ctrl+S
see Salvato: Registrazione
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
rows 1
row 1: Furgone allestito
