# A customer has paid an invoice that came from other books, and owes one of December. The year's closing leaves it so: what he had paid was taken off once more, as money on account.
today 31/12/2026
begin in billed
steps owes
    choose Contabilità > Scadenzari e partite
    press Stampa
    press Avvia
    printed Totale Bar Aurora | 1.220,00
    not printed In acconto
    choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/12/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 9
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
keys Ctrl+1
fill Data: 20/12/2026
fill Causale: INC
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 1969,73
fill-cell 1 Partita: 263
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
quit

today 20/01/2027
start again BILLED
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
do owes
choose Manutenzione > Stato degli archivi
press Modifica
fill Stampato fino al: 31/12/2026
press Salva
press Salva
pick Pagina: IVA
press Modifica
fill Anno in corso: 2027
press Salva
press Salva
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Chiudi l'esercizio precedente…
press Procedi
press Avvia
see L'esercizio precedente è chiuso
keys Return
do owes
