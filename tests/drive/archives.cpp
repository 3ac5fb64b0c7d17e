#include "tests/drive/archives.h"

#include "database/client.h"
#include "kt4/base/memory.h"
#include "norvo/session/field_text.h"
#include "records/CMMN.h"
#include "records/SYST.h"
#include "records/TBMA.h"
#include "records/TBUT.h"
#include "tests/drive/session.h"

#include <fstream>

namespace drive {

using Record = std::vector<std::byte>;

static constexpr int longest_record = 2000;

static std::int32_t need(Result result, const std::string& what)
{
    if (result < 0)
        throw StepFailed {what + " answers " + std::to_string(result.code)};
    return result;
}

std::string Archives::file_of(const std::string& archive) const
{
    return home + "/.local/share/norvo/" + archive + '/' + archive + ".SOLV";
}

void Archives::hold(const std::string& archive)
{
    need(ZRTServerLoadCompanyEx(file_of(archive), 0, 0, 0), archive);
}

void Archives::release()
{
    ZRTServerUnloadCompany(0, 0);
}

void Archives::work_on(const std::string& archive)
{
    hold(archive);
    need(ZRTInternalLogin(0), "the log-in");
}

void Archives::damage(const std::string& archive)
{
    std::fstream file(file_of(archive), std::ios::binary | std::ios::in | std::ios::out);
    constexpr int spared = 100;  // the file's first lines still say what it is
    file.seekp(spared);
    file << std::string(100'000, 'x');
    if (!file)
        throw StepFailed {archive + " can't be written"};
}

static void change_number(const Field& field, Record& record, std::int32_t add)
{
    std::byte* at = &record[field.offset];
    if (field.length == 2)
        store_little<std::int16_t>(at, static_cast<std::int16_t>(load_little<std::int16_t>(at) + add));
    else
        store_little<std::int32_t>(at, load_little<std::int32_t>(at) | add);
}

static void write_warehouse(const std::string& code, const std::string& name)
{
    Record warehouse(longest_record, std::byte {' '});
    norvo::store_text(TBMA::MACD.in(std::span(warehouse)), code);
    norvo::store_text(TBMA::MADE.in(std::span(warehouse)), name);
    need(ZRTPutRecordFromRecID(id("TBMA"), 0, warehouse), "TBMA");
}

void Archives::add_warehouse(const std::string& archive, const std::string& name)
{
    work_on(archive);
    write_warehouse("02", name);
    ignore(ZRTLogout(), "closing");
    release();
}

// Like the first one, under another name.
void Archives::add_company(const std::string& archive, const std::string& name)
{
    work_on(archive);
    Record record(longest_record);
    for (const Code table : {id("SYST"), id("TBXF"), id("TBUT")}) {
        need(ZRTGetRecordFromRecID(table, 1, record), code_text(table));
        if (table == id("TBUT")) {
            norvo::store_text(TBUT::UTCO.in(std::span(record)), "2");
            norvo::store_text(TBUT::UTDE.in(std::span(record)), name);
        }
        need(ZRTPutRecordFromRecID(table, 0, record), code_text(table));
    }
    need(ZRTUpdate_Local_CmmnData(record), "CMMN");
    change_number(CMMN::CMaz, record, 1);
    need(ZRTWrite_CmmnData(record), "CMMN");
    need(ZRTClientSetCurrentAzienda(2), "the second company");
    write_warehouse("B1", "Magazzino di " + name);
    ignore(ZRTLogout(), "closing");
    release();
}

void Archives::open_previous_year(const std::string& archive)
{
    constexpr std::int32_t previous_year_open = 1;
    constexpr std::int32_t asks_at_open = 0x40;
    work_on(archive);
    Record record(longest_record);
    need(ZRTUpdate_Local_Systatus(record), "SYST");
    change_number(SYST::STfl, record, previous_year_open);
    need(ZRTWrite_Systatus(record), "SYST");
    need(ZRTUpdate_Local_CmmnData(record), "CMMN");
    change_number(CMMN::CMfl, record, asks_at_open);
    need(ZRTWrite_CmmnData(record), "CMMN");
    need(ZRTGetRecordFromRecID(id("TBUT"), 1, record), "TBUT");
    constexpr int year = 365;
    const auto move = [&record](const Field& from, const Field& to) {
        store_little<std::uint16_t>(&record[to.offset],
            static_cast<std::uint16_t>(load_little<std::uint16_t>(&record[from.offset]) - year));
    };
    move(TBUT::UTIC, TBUT::UTIP);
    move(TBUT::UTFC, TBUT::UTFP);
    need(ZRTPutRecordFromRecID(id("TBUT"), 1, record), "TBUT");
    ignore(ZRTLogout(), "closing");
    release();
}

}
