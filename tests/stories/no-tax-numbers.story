# Who confirms an invoice for a customer without VAT number and tax code, or without an address, is told: it must say them.
today 31/03/2026
begin in counter

steps customer
    choose Archivi > Clienti e fornitori
    keys Ctrl+N
    type C
    keys Tab
    fill Ragione sociale: #

steps invoice to
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return

do customer: Carpenteria Bianchi
keys Ctrl+S
see Salvato
close
close
do invoice to: Carpenteria Bianchi
see Mancano la partita IVA, il codice fiscale e l'indirizzo del cliente
see Non dice come si paga
picture no-tax-numbers
press Non ora
close
close

# One of them is enough, and who is abroad may have neither
choose Archivi > Clienti e fornitori
open Carpenteria Bianchi
press Modifica
fill Codice fiscale: 09142700351
keys Ctrl+S
see Salvato
close
close
do invoice to: Carpenteria Bianchi
see Non dice come si paga
see Manca l'indirizzo del cliente
not see Mancano la partita IVA
press Non ora
close
close
do customer: Jean Martin
pick Nazione: Francia
pick Privato: Sì
keys Ctrl+S
see Salvato
close
close
do invoice to: Jean Martin
see Non dice come si paga
not see Mancano la partita IVA
press Non ora
close
close
do customer: Boulangerie Martin
pick Nazione: Svizzera
press Condizioni
fill Aliquota IVA: N3.1
keys Ctrl+S
see Salvato
close
close
do invoice to: Boulangerie Martin
see Non dice come si paga
not see Mancano la partita IVA
