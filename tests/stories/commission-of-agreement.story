# What is sold by a framework agreement earns its agent what the agreement's commission category says, and there is such a category.
today 31/03/2026
begin in represented
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Provvigioni: dalla categoria dell'agente
press Salva
choose Vendite > Categorie delle provvigioni
keys Ctrl+N
fill Codice: GARE
fill Descrizione: Vendite a gara
fill Provvigione base: 3
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: SCUOLE
fill Cliente: C00006
fill Cat. provvigioni: ENTI
see Nessuna voce
fill Cat. provvigioni: GARE
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 170
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
to-cell 1 Quantità
press Dettagli…
field Provvigione %: 3,00
