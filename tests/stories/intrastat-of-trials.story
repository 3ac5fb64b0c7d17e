# Intrastat declares what a customer in the Union has bought: not what he only tries, and less what comes off his invoice because it came back.
today 31/03/2026
steps note
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00007
    fill Causale: #
    fill-cell 1 Articolo: MOKA
begin in european
do note: VEN
fill-cell 1 Quantità: 10
keys F9
press Salva così
keys Return Return Escape
see Da fatturare
do note: RESC
fill-cell 1 Quantità: 2
press Cliente
pick Da fatturare: Sì
press Righe
keys F9
press Salva così
keys Return Return Escape
see Da fatturare
do note: VIS
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
see Confermato
choose Contabilità > Genera Intrastat
pick Sezione: Cessioni
press Genera
press Avvia
printed MOKA | 5,00 | 300,00
printed MOKA | -1,00 | -60,00
printed Totale | 4,00 | 240,00
close

# It isn't bought from him as well.
pick Sezione: Acquisti
press Genera
press Avvia
see A questa merce manca la nomenclatura
keys Return
printed F00006 | MOKA
not printed C00007
close

# The card of what came back follows its note.
pick Sezione: Cessioni
pick Crea le schede: Sì
press Genera
press Avvia
see Schede Intrastat create: 2.
keys Return
close
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 73,20
press Modifica
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvato
choose Contabilità > Intrastat
row 2: C00007 -120,00
