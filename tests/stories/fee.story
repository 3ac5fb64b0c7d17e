# A lawyer's invoice becomes a fee; it is paid, its withholding is remitted, and she gets her certificate.
today 16/05/2026
begin in professionals
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 10/03/2026
keys Return
type FA
keys Return
type F00010
keys Return
type 12
keys Return Return
type-rows 1: 31.03.001 | 600 | 22
type-rows 1: 31.03.001 | 400 | 22
keys Ctrl+S
see riguarda un percipiente
keys Return
field Percipiente: P00010
field Compenso: 1.000,00
field Ritenuta: 200,00
fill Aliquota:
field Ritenuta:
field Da pagare: 1.000,00
fill Aliquota: 20
field Ritenuta: 200,00
fill Spese esenti: 50
field Da pagare: 850,00
picture fee-from-entry

# Of that, 40,00 are for her pension fund.
see spostalo da Imponibile a Non imponibile
fill Spese esenti:
fill Imponibile: 960
fill Non imponibile: 40
field Ritenuta: 192,00
field Da pagare: 808,00
fill Non imponibile:
fill Imponibile: 1000
fill Spese esenti: 50
keys Ctrl+S
see Salvato: Registrazione 1

# The bank pays her what is left after the withholding.
keys Ctrl+1
type 10/04/2026
keys Return
type PAG
keys Return
type F00010
keys Return Return Return
type 1020
keys Return
type 1020
keys Return Ctrl+S
see riguarda un percipiente
picture fee-question
keys Return
cell 1 Netto: 800,00
cell 1 Pagato il: 10/04/2026
picture fees-paid
keys Ctrl+S
see Salvato: Registrazione 2

# The withholding leaves her account too, and pays no fee: there is nothing to ask.
type 10/04/2026
keys Return
type PAG
keys Return
type F00010
keys Return
type 24.02.001
keys Return Ctrl+S
see Salvato: Registrazione 3
close
close

choose Contabilità > Compensi a terzi
open P00010
field Pagato il: 10/04/2026
field Tributo: 1040
picture fee-card
keys Ctrl+PageDown
picture fee-contributions
keys Ctrl+N Ctrl+2
field Mese dei compensi: Aprile
fill Versato il: 16/05/2026
press Stampa e conferma…
see Il versamento non ha ancora ritenute
keys Return
press Proponi
cell 1 Nome: Bianchi Laura
field Da versare: 200,00
press Proponi
see Aprile 2026: non ci sono altri compensi
keys Return
press Stampa e conferma…
press Avvia
see Vuoi confermare il versamento
press Conferma
printed In lettere: duecento/00
picture of page fee-voucher
close
see Confermato
cell 1 Ritenute: 200,00
picture remittance
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Certificazioni dei compensi
field Anno: 2026
picture fee-certificates-panel
press Stampa
press Avvia
printed 1 | 12 | 10/03/2026 | 10/04/2026 | 1.050,00 | 50,00 | 1.000,00 | 20,00 | 200,00 | 850,00
picture of page fee-certificate
close
close

choose Contabilità > Elenco dei compensi
picture fee-list-panel
press Stampa
press Avvia
printed Totale Marzo 2026 | 1.050,00 | 50,00 | 1.000,00 | 200,00 | 850,00
picture of page fee-list
close
close

choose Contabilità > Quadri della dichiarazione
press Stampa
press Avvia
printed Totale | 1.050,00 | 50,00 | 1.000,00 | 200,00 | 850,00
picture of page fee-return

# December's withholdings are paid in the next year.
kill
today 20/02/2027
start again PROFESSIONALS
choose Contabilità > Compensi a terzi
keys Ctrl+N Ctrl+2
field Mese dei compensi: Gennaio
field Anno: 2027
pick Mese dei compensi: Dicembre
field Anno: 2026
press Proponi
see Dicembre 2026: non ci sono altri compensi

# Last year's fees are certified in March, when its VAT may be closed already.
kill
start again PROFESSIONALS
choose Manutenzione > Stato degli archivi
pick Pagina: IVA
press Modifica
fill Anno in corso: 2027
keys Ctrl+S
press Salva
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Certificazioni dei compensi
field Anno: 2026
close
choose Contabilità > Quadri della dichiarazione
field Anno: 2026
