# Every archive of the menus shows its list and an empty card.
today 12/03/2026
start
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Banche
press Nuovo
keys Escape
close
choose Archivi > Banche dell'azienda
press Nuovo
keys Escape
close
choose Archivi > Clienti e fornitori
press Nuovo
keys Escape
close
choose Archivi > Percipienti
press Nuovo
keys Escape
close
choose Contabilità > Aliquote IVA
press Nuovo
keys Escape
close
choose Contabilità > Aliquote compensi a terzi
press Nuovo
keys Escape
close
choose Contabilità > Categorie dei cespiti
press Nuovo
keys Escape
close
choose Contabilità > Causali compensi a terzi
press Nuovo
keys Escape
close
choose Contabilità > Causali contabili
press Nuovo
keys Escape
close
choose Contabilità > Centri di costo
press Nuovo
keys Escape
close
choose Contabilità > Commesse
press Nuovo
keys Escape
close
choose Contabilità > Condizioni di pagamento
press Nuovo
keys Escape
close
choose Contabilità > Modelli IVA
press Nuovo
keys Escape
close
choose Contabilità > IVA dei corrispettivi
press Nuovo
keys Escape
close
choose Contabilità > Liquidazioni IVA
press Nuovo
keys Escape
close
choose Contabilità > Raggruppamento conti
press Nuovo
keys Escape
close
choose Contabilità > Registri IVA
press Nuovo
keys Escape
close
choose Contabilità > Riepiloghi IVA
press Nuovo
keys Escape
close
choose Contabilità > Raggruppamento CEE
press Nuovo
keys Escape
close
choose Contabilità > Valute
press Nuovo
keys Escape
close
choose Magazzino > Categorie Quarvel
press Nuovo
keys Escape
close
choose Magazzino > Categorie merceologiche
press Nuovo
keys Escape
close
choose Magazzino > Causali magazzino
press Nuovo
keys Escape
close
choose Magazzino > Titoli di deposito
close
choose Magazzino > Magazzini
close
choose Magazzino > Nomenclatura combinata
press Nuovo
keys Escape
close
choose Magazzino > Tipologie prodotti
press Nuovo
keys Escape
close
choose Manutenzione > Aziende
close
choose Manutenzione > Utenti
press OK
press Nuovo
keys Escape
close
choose Vendite > Misuratori fiscali
press Nuovo
keys Escape
close
choose Vendite > Categorie provvigionali
press Nuovo
keys Escape
close
choose Vendite > Condizioni di consegna
press Nuovo
keys Escape
close
choose Vendite > Raggruppamento clienti e fornitori
press Nuovo
keys Escape
close
choose Vendite > Sconti
press Nuovo
keys Escape
close
choose Vendite > Tipologie documenti
press Nuovo
keys Escape
close
choose Vendite > Vettori
press Nuovo
keys Escape
close
choose Vendite > Zone
press Nuovo
keys Escape
close
