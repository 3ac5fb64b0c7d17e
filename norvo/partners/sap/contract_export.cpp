/*
 * Gathers what the customers under a contract have ordered and received, and writes it as text
 * files beside the company's archive. Orders and customers are read whole into memory first, with
 * a chance to stop, and the disk is touched after both readings. An order leads to its rows, a row
 * to its movements and a movement to its lots; a lot that is found becomes a serial line. Serials
 * of two of the marks are also kept aside for the lists of new ones. For the bank, a counter in
 * the company's status, moved in a transaction, decides what is new.
 */
#include "norvo/partners/sap/contract_export.h"

#include "common/errors-sales.h"
#include "common/partners-sap.h"
#include "common/partners.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/exchange/out_file.h"
#include "norvo/partners/sap/contract_lines.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"
#include "norvo/session/tabbed_line.h"
#include "records/DBMG.h"
#include "records/DBRT.h"
#include "rules/evasion.h"

#include <algorithm>
#include <map>

namespace norvo::sap {

bool has_contracts()
{
    return is_on(program_option::reseller);
}

namespace {

// The first two get the same serials, those past the counter, in two layouts. The third gets what
// was gathered for the office at every export, as no counter holds it back.
constexpr std::string_view bank_serials = "matricole_da_inviare.tab";
constexpr std::string_view bank_serials_again = "matricole_kpz_new_fmt.tab";
constexpr std::string_view office_serials = "matricole_fuji.tab";

// Capitals here and in hold() make the comparison blind to case, however the setting was typed.
std::vector<std::string> articles_in(std::string_view group, std::string_view name)
{
    std::vector<std::string> articles = FirmSettings(group).list(name);
    for (std::string& article : articles)
        article = utf8_to_capitals(article);
    return articles;
}

// What the contracts say of single articles.
struct AgreedArticles {
    std::vector<std::string> printers = articles_in("kpz", "stampanti");
    std::vector<std::string> left_out = articles_in("muren", "esclusi");

    // '*' takes nothing but the listed printers, '!' takes everything but the articles left out,
    // and other marks take whatever is ordered. An article listed under "esclusi" is thus refused
    // for '!' and still passes for '%'.
    bool hold(const Contract& contract, const std::string& article) const
    {
        const auto is_among = [&](const std::vector<std::string>& agreed) {
            return std::ranges::count(agreed, utf8_to_capitals(article)) != 0;
        };
        return contract.mark == '*' ? is_among(printers) : contract.mark != '!' || !is_among(left_out);
    }
};

// Meant for one run: take_all() fills the texts, then write() puts them on the disk. Lines and
// counts are only added to, so a second take_all() on the same object would repeat them.
class FilesOfOrders {
public:
    Result take_all();
    Result write(const std::string& folder);

private:
    using Movement = Filed<DBRM::Stored>;

    Result take(const Record<DBOR::Stored>& order, const Contract& contract);
    Result take_serials(const Record<DBOR::Stored>& order, OrderRow row, const Contract& contract);
    Result write_new_serials(const std::string& folder);

    const AgreedArticles articles;
    // The keys merely view the names, so the text behind a name must outlive the map. Contracts
    // that give the same name share one file.
    std::map<std::string_view, std::string> files;  // by their names
    std::map<std::string_view, int> serial_counts;  // likewise
    // One count runs through the order rows of all contracts, while serials are counted for each
    // file. The numbers in a single order file may therefore have gaps.
    int rows = 0;
    std::vector<DeliveredSerial> of_bank;
    std::vector<DeliveredSerial> of_office;
};

}

// ---- Gathered in memory

Result FilesOfOrders::take_all()
{
    for (const Contract& contract : contracts) {
        // The bare lookup makes an empty entry, so a contract without orders still gets its file
        // written and no rows of an earlier export stay in it.
        files[contract.orders];
        if (!contract.serials.empty())
            files[contract.serials];
    }
    PleaseWait waiting(MGetString(text_id::KPEX), numinfile_from_status(DBOR::code), Waits::can_be_stopped);
    auto orders = scan(DBOR::by_internal_number());
    for (const auto& order : orders) {
        waiting.step();
        if (waiting.stopped())
            return database::code::cancelled;
        // Orders not yet confirmed are passed over, as are those whose destination belongs to no
        // contract.
        const Contract* const contract = contract_of(order[DBOR::destination]);
        if (!order[DBOR::confirmed] || !contract)
            continue;
        if (const Result taken = take(order, *contract); !taken.ok())
            return taken;
    }
    // The loop ends without saying why, so the scan's own result is handed on to tell a failed
    // reading from the last order.
    return orders.result();
}

Result FilesOfOrders::take(const Record<DBOR::Stored>& order, const Contract& contract)
{
    // Fresh for each order, so texts of one order can't reach the rows of the next. An article row
    // carries the texts that were read before it.
    OfficeTexts texts;
    auto ordered = scan(DBRO::by_head(order[DBOR::internal_number]));
    for (const auto& row : ordered) {
        const std::string article = row[DBRO::article];
        const bool is_offices = contract.of == Contract::Of::office;
        if (rules::is_description(article)) {
            texts.take(row);
            continue;
        }
        if (!articles.hold(contract, article))
            continue;
        // A row is written when more is ordered than can't be delivered: 10 ordered with 4 not
        // evadable goes in, 10 with 10 doesn't. A row left out here can still yield serials below.
        if (row[DBRO::quantity].typed().compare(row[DBRO::not_evadable].typed()) > 0) {
            std::string& file = files[contract.orders];
            if (is_offices)
                write_one_muren_ordrow(file, ++rows, order, row, texts.a, texts.b);
            else
                write_one_kpz_ordrow(file, ++rows, order, row);
        }
        if (!contract.serials.empty() && row[DBRO::evaded].sign() != 0)
            if (const Result taken = take_serials(order, row, contract); !taken.ok())
                return taken;
    }
    return ordered.result();
}

Result FilesOfOrders::take_serials(const Record<DBOR::Stored>& order, OrderRow row, const Contract& contract)
{
    // Looked up once for the row, since its serials all belong to the same article.
    const auto article = find_record(DBMG::by_code(row[DBRO::article]));
    const std::string alternative_code = tabbed::whole(article, DBMG::alternative_code);
    auto movements = scan(DBRM::by_order(row[DBRO::head], row[DBRO::row]));
    for (const auto& movement : movements) {
        auto lots = scan(DBRT::by_movement(movement[DBRM::head], movement[DBRM::row]));
        for (const auto& moved : lots) {
            const auto lot = find_record(DBLO::by_number(moved[DBRT::lot]));
            // A lot without a record gives no line and uses up no number, because the counter
            // moves further down.
            if (!lot)
                continue;
            DeliveredSerial serial = delivered_serial(order, row, movement, lot, alternative_code);
            // The line must be added before the serial is moved into a list below, which empties
            // it.
            add_serial(files[contract.serials], ++serial_counts[contract.serials], row, serial);
            // Serials of other marks end in their contract's own file and never join the lists of
            // new ones.
            if (contract.mark == '*')
                of_bank.push_back(std::move(serial));
            else if (contract.mark == '%')
                of_office.push_back(std::move(serial));
        }
        if (!lots.result().ok())
            return lots.result();
    }
    return movements.result();
}

// ---- Onto the disk

static Result put_file(const std::string& folder, std::string_view name, std::string_view content)
{
    // The name is joined straight onto the folder, which must therefore end with its separator.
    OutFile file(folder + std::string(name));
    if (!file.check_place().ok())
        return refusal::file_not_created;
    file.write(content);
    return file.commit();
}

// Whoever sends them by hand may not have done so yet.
static Result put_away_unsent(const std::string& path)
{
    std::vector<std::byte> unsent;
    const Result read = read_file(path, unsent);
    // A file that isn't there or has nothing in it needs no putting away, and that counts as
    // success.
    return read == file_error::not_found || unsent.empty() ? Result(0) : xx_put_file_in_old(path);
}

// A colleague may have written the same ones meanwhile: what his counter has passed is in his file. The
// counter moves when both files are whole.
Result FilesOfOrders::write_new_serials(const std::string& folder)
{
    // Opened before the counter is read, so that reading and moving it belong to one transaction.
    Transaction transaction;
    Record<SYST::Stored> status;
    Result result = ZRTUpdate_Local_Systatus(status);
    if (!result.ok())
        return result;
    // Serials are compared with the counter as it was at the start, not with the running one, so
    // several serials of one movement all pass. With 500 sent and movements 498, 501, 501 and 503
    // waiting, three lines are written and the counter becomes 503. This relies on the order that
    // write() has given the list.
    const std::int32_t last_sent = status[SYST::exported_serial];
    std::int32_t last = last_sent;
    std::string first_layout, second_layout;
    for (const DeliveredSerial& serial : of_bank) {
        if (serial.movement <= last_sent)
            continue;
        add_new_serial(first_layout, serial, Contract::Of::bank);
        exp_kpz_new_sn_one_rec(second_layout, serial, "Epson");
        last = serial.movement;
    }
    std::vector<std::string> written;
    // The old file has to be away before the new one takes its name. Each step waits for the
    // success of the one before, so a failure at the first file leaves the second untouched.
    // Without new serials the files are still replaced, by ones with no lines.
    for (const auto& [name, content] :
        {std::pair(bank_serials, &first_layout), std::pair(bank_serials_again, &second_layout)}) {
        if (result.ok())
            result = put_away_unsent(folder + std::string(name));
        if (result.ok())
            result = put_file(folder, name, *content);
        if (result.ok())
            written.push_back(folder + std::string(name));
    }
    if (result.ok() && last != last_sent)
        result = ZRTWrite_Systatus(status.set(SYST::exported_serial, last));
    // Comes after both files: if it fails, they are deleted below, since the counter hasn't moved
    // and the same serials will be written again.
    if (result.ok())
        result = transaction.commit();
    // Follows the commit, so that this status never runs ahead of the archive.
    if (result.ok())
        company_status().set(SYST::exported_serial, last);
    else
        for (const std::string& path : written)
            ignore(FADelete(path), "the next export writes the same numbers, and puts these away");
    return result;
}

Result FilesOfOrders::write(const std::string& folder)
{
    const auto by_movement
        = [](const DeliveredSerial& serial) { return std::pair(serial.movement, serial.row); };
    // The counter needs rising movements, as the last serial taken gives its new value. Being
    // stable, the sort keeps serials of the same movement row as they were gathered.
    std::ranges::stable_sort(of_bank, {}, by_movement);
    std::ranges::stable_sort(of_office, {}, by_movement);
    for (const DeliveredSerial& serial : of_office)
        add_new_serial(files[office_serials], serial, Contract::Of::office);
    // Makes the entry when there was no serial for the office, so that the file is written empty.
    files[office_serials];
    for (const auto& [name, content] : files)
        if (const Result written = put_file(folder, name, content); !written.ok())
            return written;
    // Comes last, so a failure in the files above keeps the counter from moving past serials that
    // were not sent out.
    return write_new_serials(folder);
}

// ---- Consignees

namespace {

class FilesOfConsignees {
public:
    Result take_all();
    Result write(const std::string& folder);

private:
    // The count stands beside its text, so the lines of each contract are numbered from 1.
    std::map<const Contract*, std::pair<int, std::string>> files;
};

}

Result FilesOfConsignees::take_all()
{
    PleaseWait waiting(MGetString(text_id::KPCF), numinfile_from_status(DBCF::code), Waits::can_be_stopped);
    auto customers = scan(DBCF::by_code());
    for (const auto& customer : customers) {
        waiting.step();
        if (waiting.stopped())
            return database::code::cancelled;
        if (const Contract* const contract = contract_of(customer[DBCF::CFCD])) {
            auto& [count, file] = files[contract];
            add_consignee(file, ++count, customer, contract->mark);
        }
    }
    return customers.result();
}

Result FilesOfConsignees::write(const std::string& folder)
{
    // Goes through the contracts, not the map: one without customers gets an empty file through
    // the lookup.
    for (const Contract& contract : contracts)
        if (const Result written = put_file(folder, contract.consignees, files[&contract].second);
            !written.ok())
            return written;
    return 0;
}

static bool has_consignees(Contract::Of of)
{
    return std::ranges::any_of(contracts, [of](const Contract& contract) {
        // A customer's code begins with 'C' and the mark, so for '*' the scan looks for codes from
        // "C*" on.
        const std::string beginning {'C', contract.mark};
        auto customers = scan(DBCF::by_code.beginning(beginning));
        return contract.of == of && !(customers.begin() == customers.end());
    });
}

static std::string missing_agreements()
{
    struct Agreement {
        Contract::Of of;
        const char* group;
        std::vector<const char*> names;
    };
    std::string missing;
    for (const auto& [of, group, names] : {Agreement {Contract::Of::bank, "kpz", {"stampanti", "cliente"}},
             Agreement {Contract::Of::office, "muren", {"cliente"}}}) {
        // Settings of a kind of contract are asked for only if the company has customers under it.
        if (!has_consignees(of))
            continue;
        FirmSettings agreed(group);
        for (const char* const name : names)
            agreed.needed(name);
        if (!agreed.missing().empty())
            add_to_list(missing, agreed.missing());
    }
    return missing;
}

}

Result esportazione_ordini_kpz()
{
    using namespace norvo;
    const std::string folder = FAResolveFileSpec(zrt_udp.company_file);
    sap::FilesOfOrders orders;
    sap::FilesOfConsignees consignees;
    Result of_orders = orders.take_all();
    if (of_orders == database::code::cancelled)
        return of_orders;
    // Read before the orders are written, because a stop here must still leave the disk untouched.
    Result of_consignees = consignees.take_all();
    if (of_consignees == database::code::cancelled)
        return of_consignees;
    // One kind doesn't wait for the other.
    if (of_orders.ok())
        of_orders = orders.write(folder);
    if (of_consignees.ok())
        of_consignees = consignees.write(folder);
    // One result has to stand for both: a failure with the consignees goes first, and one with the
    // orders shows when the consignees went well.
    return of_consignees.ok() ? of_orders : of_consignees;
}

void esportazione_kpz()
{
    using namespace norvo;
    // Checked before the long reading, so a missing setting ends the export with no file changed.
    if (const std::string missing = sap::missing_agreements(); !missing.empty())
        return ignore(
            tell_failure(refusal::firm_setting_missing, MGetString(text_id::KPNN) + "\n" + missing), "told");
    if (tell_failure(esportazione_ordini_kpz(), MGetString(text_id::KPNO)).ok())
        say_outcome(MGetString(text_id::KPOK, {FAResolveFileSpec(zrt_udp.company_file)}));
}
