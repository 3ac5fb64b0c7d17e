# A company confirms its orders as they are saved: who saves one is asked about its customer's advance, too.
steps order of
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
today 30/04/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
pick Conferma subito gli ordini dei clienti: Sì
press Salva
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Caparra
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 285
fill-cell 1 IVA: 22
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
do order of: 1
keys F9
see La fattura di acconto 1 del 30/04/2026 è per quest'ordine?
keys Escape
not see La fattura di acconto
choose Archivi > Chiudi tutte le finestre
do order of: 5
keys Ctrl+S
see La fattura di acconto 1 del 30/04/2026 è per quest'ordine?
keys Return
see Confermato
keys F6 Return
fill Tipo: FT
field Totale: 811,30
keys Escape
press Abbandona
