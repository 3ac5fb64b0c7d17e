# The company takes agents from where the goods go. Whoever copies an invoice is asked about the customer's new agent there, too: the former one went on earning.
today 20/03/2026
begin in represented
choose Vendite > Agenti
keys Ctrl+N
fill Codice: A2
fill Ragione sociale: Luca Riva
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Prendi l'agente dalla destinazione: Sì
press Salva
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open C00006
press Modifica
press Condizioni
fill Agente: A2
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT
keys Ctrl+D Ctrl+S
see Le condizioni sono cambiate: Agente.
keys Return
press Cliente
field Agente: A2
