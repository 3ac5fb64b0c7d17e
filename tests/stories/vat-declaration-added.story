# Who has ticked that the declaration be added gets it with Return.
today 31/03/2026
begin in booked
choose Contabilità > Liquidazione IVA periodica
pick Aggiungi la dichiarazione ai modelli IVA: Sì
press Stampa
press Avvia
see Vuoi aggiungere ai modelli IVA
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Modelli IVA
row 1: Dichiarazione periodica 2026 105,79
