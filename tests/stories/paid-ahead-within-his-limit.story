# A hotel near its credit limit pays ahead, on account, and gets its next goods.
today 31/03/2026
steps invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    not see da confermare
    choose Archivi > Chiudi tutte le finestre
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Controlla il fido: Sì
press Salva
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Contabilità
fill Fido concesso: 500
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
do invoice: 2
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: INC
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita:
fill-cell 1 Dare: 400
fill-cell 1 Avere: 400
keys Ctrl+S
press Continua
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Archivi > Clienti e fornitori
open Gabbiano
press Contabilità
field Partite aperte: 463,60
field Già coperto: 400,00
field Fido residuo: 436,40
choose Archivi > Chiudi tutte le finestre
do invoice: 1
