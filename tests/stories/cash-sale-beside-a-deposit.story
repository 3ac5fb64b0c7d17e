# Who has left money for a sofa pays his lamp in cash: that goes into the cash box.
today 31/03/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
pick Incassa subito le fatture in contanti: Sì
press Salva
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: INC
fill-cell 1 Conto avere: C00002
fill-cell 1 Dare: 500
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

steps sell
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill Pagamento: CONT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
choose Vendite > Documenti di vendita
do sell
keys F9 Return Return Escape
see Ha già 500,00 in acconto. Se è per la partita 261, correggi il suo incasso in contanti.
choose Archivi > Chiudi tutte le finestre

# It was for this one: he has paid nothing today.
choose Contabilità > Prima nota
press Elimina
press Elimina
rows 2
choose Contabilità > Scadenzari e partite
pick Prospetto: Scadenzario clienti
press Stampa
press Avvia
printed In acconto | -231,80
choose Archivi > Chiudi tutte le finestre

# What is given away has no cash to correct.
choose Vendite > Documenti di vendita
do sell
fill-cell 1 Sconto: 100
keys F9 Return Return Escape
see Fattura 2
not see in acconto
choose Archivi > Chiudi tutte le finestre

# Who reads at the confirmation that he has paid takes it off first, and nothing goes into the cash box.
choose Vendite > Documenti di vendita
do sell
keys F9 Return
see Ha già 268,20 in acconto: se è per questo documento, scrivilo prima in Caparra.
press Non ora
press Modifica
press Spese e acconti
fill Caparra: 231,80
keys F9 Return
not see in acconto
keys Return Escape
see Ha già 500,00 in acconto. Se è per la partita 263
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
rows 4
