# A public office's orders come into a delivery note that has begun with its customer, the wrong one first: its
# invoice names what the office pays by.
today 31/03/2026
begin in counter
steps order
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00003
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill Vostro ordine: DET-41
    press Cliente
    fill Codice ufficio: BIBL01
    press Riferimenti
    fill Tracciabilità: #
    keys F9 Return Escape
    see Confermato
    keys Escape
    close
do order: CIG:Z1A2B3C4D5 CUP:J12345678901234
do order: CIG:Z9Y8X7W6V5
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00003
fill Da ordine n.: 2
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 1
press Cliente
field Codice ufficio: BIBL01

# That of another tender is asked about, and a customer who was mistyped changes nothing.
press Righe
fill Da ordine n.: 2
see L'ordine è diverso dal documento in: Tracciabilità.
press Annulla

# The wrong one is seen when the right one is there, and then it was the right one after all.
fill Da ordine n.: 2
press Continua
to-cell 1 Articolo
fill-cell 1 Articolo: ZUC
press Riferimenti
field Tracciabilità: CIG:Z9Y8X7W6V5
press Righe
fill-cell 1 Articolo: MAC
see ha di nuovo la sua merce qui
press Riferimenti
field Tracciabilità: CIG:Z1A2B3C4D5 CUP:J12345678901234
press Righe
to-cell 2 Articolo
keys Ctrl+E

fill Cliente: C00002
press Continua
fill Cliente: C00003
press Cliente
fill Causale contabile: FVSP
keys F9 Return Return Escape
see Da fatturare
close

choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return Escape
close
choose Vendite > Documenti di vendita
open FT 1
press Riferimenti
field Vostro ordine: DET-41
field Tracciabilità: CIG:Z1A2B3C4D5 CUP:J12345678901234
press Cliente
field Codice ufficio: BIBL01
