# Invoices in cash are collected at once. What a credit note gives back may be money, or go with the next invoice: the person reads how it leaves the cash box.
today 31/03/2026
steps write
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill Pagamento: CONT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see Confermato
begin in counter
choose Manutenzione > Impostazioni dell'azienda
pick Incassa subito le fatture in contanti: Sì
press Salva
do write: FT
not see RIMC
do write: NC
see Se rendi i contanti al cliente, registrali in prima nota con la causale RIMC
picture cash-given-back
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: RIMC
fill-cell 1 Conto dare: C00002
fill-cell 1 Conto avere: 14.02.001
cell 1 Partita: 261/NC
cell 1 Dare: 231,80
keys Ctrl+S
see Salvato
choose Contabilità > Scadenzari e partite
pick Prospetto: Scadenzario clienti
press Stampa
press Avvia
not see 231,80
