/*
 * Binds each menu command to the code of its contract and hands the import over to
 * import_partner_file. The functions outside the namespace only pick a code; generate chooses the
 * kind of file to ask for and supplies the step that turns one file into orders. What a code
 * stands for is settled by the table behind flow_of.
 */
#include "norvo/partners/contracts/commands.h"

#include "common/contracts.h"
#include "norvo/partners/contracts/run.h"
#include "norvo/partners/file_import.h"
#include "norvo/session/session.h"

namespace norvo {

bool has_contract(Code command)
{
    return contracts::has_contract(contracts::flow_of(command));
}

static void generate(Code command)
{
    const FileExtTable kinds = command == id("KPZC") ? FileExtTable {{id("TEXT"), "File XML", "xml"}}
                                                     : FileExtTable {{id("TEXT"), "Text File", "txt"}};
    const auto take = [&](const std::string& path, PartnerJournal& journal) -> FileOutcome {
        // Made anew for each call, so the counts in the message are of one file and don't add up.
        ContractOrders orders;
        const Result result = generate_contract_orders(command, path, journal, orders);
        return {result,
            MGetString(text_id::COSU,
                {std::to_string(orders.sold), std::to_string(orders.bought), std::to_string(orders.refused)}),
            orders.missing};
    };
    import_partner_file(text_id::COTI, text_id::COXX, take, kinds);
}

}

void genera_ordini_kpz_consumabili()
{
    norvo::generate(id("KPZC"));
}

void genera_ordini_kpz_consumabili_testo()
{
    // The same flow as KPZC, but generate then asks for txt files instead of xml.
    norvo::generate(id("KPZX"));
}

void genera_ordini_kpz_stp()
{
    norvo::generate(id("KPZS"));
}

void genera_ordini_kpz_reintegro()
{
    norvo::generate(id("KPZR"));
}

void genera_ordini_kpzpir()
{
    norvo::generate(id("MLPC"));
}

void genera_ordini_xerox()
{
    norvo::generate(id("XERO"));
}

void genera_ordini_generica()
{
    norvo::generate(id("GNRC"));
}

void genera_ordini_vrt2009()
{
    norvo::generate(id("MERC"));
}

void genera_ordini_stpmepa()
{
    norvo::generate(id("MLTS"));
}
