# A sale that was begun as a credit note earns its agent what it does when it is typed straight; the customer had bought the same article before he had one.
steps new
    close
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
today 31/03/2026
begin in represented
choose Manutenzione > Impostazioni dell'azienda
pick Provvigioni: dall'articolo
press Salva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
press Modifica
press Vendita
fill Provvigione %: 4
keys Ctrl+S
see Salvat
do new: FT
keys F9 Return Return Escape
see Confermato

# The other way: what comes back costs the agent nothing, as it was sold without one.
do new: FT
fill Tipo: NC
to-cell 1 Quantità
press Dettagli…
field Provvigione %:
press OK
keys Ctrl+S
see Salvato

# The customer is corrected to one who has an agent.
do new: NC
fill Tipo: FT
fill Cliente: C00006
to-cell 1 Quantità
press Dettagli…
field Agente: A1
field Provvigione %: 4,00
press OK
keys Ctrl+S
see Salvato

# The agent is typed.
do new: NC
fill Tipo: FT
press Cliente
fill Agente: A1
press Righe
to-cell 1 Quantità
press Dettagli…
field Agente: A1
field Provvigione %: 4,00
press OK
keys Ctrl+S
see Salvato
