# A firm that keeps no accounts here still reaches the tables that its documents use.
begin in emilia
choose Manutenzione > Impostazioni del programma
pick Mostra il menù della contabilità: no
keys Return
see Le impostazioni sono state salvate
keys Escape
choose Tabelle > Aliquote IVA
open IVA 22%
keys Escape Escape
choose Tabelle > Condizioni di pagamento
