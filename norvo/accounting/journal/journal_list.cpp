// The list of entries says whom or what each is about.
#include "common/journal.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/cards/list_logic.h"
#include "norvo/session/session.h"

namespace norvo {

static std::string subject_of(ConstBytes head)
{
    const auto first = find_record(DBRN::by_entry(database::EntryHead(head)[DBPN::number]));
    for (const auto& side : {DBRN::debit_account, DBRN::credit_account})
        if (database::is_party(first[side]))
            return account_state(first[side]).name;
    return first[DBRN::description];
}

void journal_list(ListLogic& list)
{
    list.columns = {{MGetString(text_id::PNCP), 28, subject_of}};
}

}
