# A firm switches the centres on and registers at once, first what came before that day: all goes to the one centre that it begins with.
today 31/03/2026
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
pick Gestisci i centri di costo: Sì
picture centres-settings
press Salva
press Attiva
keys Escape
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 20/03/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 214
to-cell 1 Conto
type-rows 1: 30.01.001 | 1000 | 22
cell 1 CdC: *
keys Ctrl+S
see Salvato: Registrazione 1

choose Contabilità > Bilancio dei centri di costo
press Stampa
press Avvia
printed GENERALE | Costi e ricavi non ripartiti | 1.000,00 | -1.000,00

choose Contabilità > Elenco di modelli e aggregazioni
picture centres-templates-panel
press Stampa
press Avvia
printed GENERALE | Costi e ricavi non ripartiti | 100,00
picture of page centres-templates
