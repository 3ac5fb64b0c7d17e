# A journal without all its entries says at its head which ones it lists.
today 31/03/2026
begin in booked
choose Contabilità > Elenco di prima nota
pick Generali: No
pick Fatture di acquisto: No
pick Note ricevute: No
pick Corrispettivi: No
press Stampa
press Avvia
not printed Officina Belli
printed Registrazioni dal 01/01/2026 al 31/12/2026 · Tipi: fatture di vendita, note emesse
