# Who needs a card for the answer to a question makes it before the question, which gets its code.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
to-cell 1 Prezzo
keys F8
fill Accordo quadro:
fill Riferimento:
keys F4
press Nuovo
fill Codice: R1
fill Ragione sociale: Dario Rossi
grey Trova
picture card-over-dialog
# which may need one more card itself
fill Cat. provvigioni:
keys Shift+Tab F4
press Nuovo
fill Codice: VIP
fill Descrizione: Clienti importanti
press Salva
field Cat. provvigioni: VIP
press Salva
field Agente: R1
# what a code stands for is looked at there too
fill Conto: 40.01.001
keys Shift+Tab Shift+F4
see Vendite di merci
keys Escape
field Conto: 40.01.001
# but not a card that waits behind
keys Tab Tab Tab Shift+F4
field Ragione sociale: Dario Rossi
keys Escape
press OK
press Salva
see Salvato
