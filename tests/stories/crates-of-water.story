# Who signs for a delivery counts its crates, not its bottles; goods that are kept in kilos weigh what they are.
today 12/01/2026
begin in preset
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Calcola peso e colli: Sì
press Salva
keys Return Escape
choose Magazzino > Articoli
steps article
    keys Ctrl+N
    fill Codice: #
steps in crates
    fill Seconda unità: CS
    fill Che contiene: #
    fill Prezzo: 1
    keys Ctrl+S
    see Salvato
do article: ACQUA
fill Descrizione: Acqua naturale
fill Unità di misura: BT
do in crates: 12
do article: GAMBERI
fill Descrizione: Gamberi
fill Unità di misura: KG
do in crates: 12
do article: PROSC
fill Descrizione: Prosciutto
fill Unità di misura: KG
fill Seconda unità: G
fill Che contiene: 0,001
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Bar Sport
keys Ctrl+S Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: Bar Sport
fill Tipo: DT
fill-cell 1 Articolo: ACQUA
fill-cell 1 U.m.: CS
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: ACQUA
fill-cell 2 Quantità: 5
fill-cell 3 Articolo: GAMBERI
fill-cell 3 Quantità: 24,5
press Destinazione e trasporto
field Colli: 14
field Peso: 24,5
press Righe
fill-cell 4 Articolo: PROSC
fill-cell 4 U.m.: G
fill-cell 4 Quantità: 500
press Destinazione e trasporto
field Colli: 15
field Peso: 25
