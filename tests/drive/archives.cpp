/*
 * Prepares, blocks and damages the archives in a story's home folder. Changes to the contents
 * mostly go through the engine in a fixed order: work_on loads the archive and logs in, records
 * are stored, then the session logs out and the archive is released. Damage is written past the
 * engine, straight into the file or its SQLite table. What fails throws StepFailed with a text for
 * the story.
 */
#include "tests/drive/archives.h"

#include "database/archive.h"
#include "database/records.h"
#include "database/sqlite.h"
#include "kt4/base/memory.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/session/paths.h"
#include "records/CMMN.h"
#include "records/SYST.h"
#include "records/TBMA.h"
#include "records/TBUT.h"
#include "records/TBXF.h"
#include "tests/drive/session.h"

#include <filesystem>
#include <fstream>
#include <sqlite3.h>

namespace drive {

static std::int32_t need(Result result, const std::string& what)
{
    // Negative answers are errors; others, such as the number of a stored record, are passed on.
    if (result < 0)
        throw StepFailed {what + " answers " + std::to_string(result.code)};
    return result;
}

std::string Archives::file_of(const std::string& archive) const
{
    return home + "/.local/share/norvo/" + archive + '/' + archive + ".SOLV";
}

std::string Archives::plant(const std::string& seed)
{
    std::string archive = seed;
    // The seed keeps its spelling, but the archive is named in capitals: "prova" is copied to
    // PROVA/PROVA.SOLV.
    for (char& letter : archive)
        letter = static_cast<char>(std::toupper(letter));
    const std::filesystem::path file = file_of(archive);
    std::filesystem::create_directories(file.parent_path());
    std::error_code error;
    // Without an option to overwrite, copying onto an existing file fails, so an archive can be
    // planted only once in a home.
    if (!std::filesystem::copy_file(norvo::resource_file("seeds/" + seed + ".SOLV"), file, error))
        throw StepFailed {"tests/seeds/" + seed + ".yaml: " + error.message()};
    return archive;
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

void Archives::write_over(const std::string& archive, int from, int length)
{
    // Opening for reading as well keeps the contents; for writing alone the file would be emptied
    // first.
    std::fstream file(file_of(archive), std::ios::binary | std::ios::in | std::ios::out);
    file.seekp(from);
    file << std::string(static_cast<std::size_t>(length), 'x');
    // A stream that failed to open or to seek stays failed, so one check after the write covers
    // those too.
    if (!file)
        throw StepFailed {archive + " can't be written"};
}

void Archives::damage(const std::string& archive)
{
    // SQLite's file header is 100 bytes long.
    constexpr int spared = 100;  // the file's first lines still say what it is
    write_over(archive, spared, 100'000);
}

void Archives::damage_first_page(const std::string& archive)
{
    // Starts at 0, so unlike damage() it destroys the header too.
    constexpr int page = 8192;
    write_over(archive, 0, page);
}

void Archives::damage_record(const std::string& archive, const std::string& record)
{
    const Code code = load_big<Code>(record.data());
    work_on(archive);
    // The record is given as its code, one separator and its key, as in "DBCF 12". The key is
    // looked up first; only if it isn't found and is all digits does 12 count as a record number.
    const std::string key = record.substr(sizeof(Code) + 1);
    std::int32_t number = ZRTKey2RecID(code, 1, key_bytes(key));
    if (number <= 0 && norvo::has_only_digits(key))
        number = std::stoi(key);
    // The engine lets go of the file before it is changed over a connection of its own.
    ignore(ZRTLogout(), "closing");
    release();
    if (number <= 0)
        throw StepFailed {archive + " has no " + record};
    const auto file = database::connect(file_of(archive), SQLITE_OPEN_READWRITE);
    // Dropping the first byte leaves the record one byte short, with the rest moved forward. place
    // holds the archive's number from bit 48 up and the record's in the low 31 bits, so archive 3
    // with record 5 matches 3 and 5.
    database::Statement damage(file.get(),
        "UPDATE record SET data = substr(data, 2) WHERE place >> 48 = ? AND place & 2147483647 = ?");
    damage(std::int64_t {database::find_archive(code)->number}, number);
}

static void write_warehouse(const std::string& code, const std::string& name)
{
    need(store_record(Record<TBMA::Stored>().set(TBMA::MACD, code).set(TBMA::MADE, name), 0), "TBMA");
}

// Of the first company.
template <class Of> static Record<Of> first_record()
{
    // Throws if record 1 can't be read, so callers always get a filled record to copy or change.
    const Found<Of> found = record_by_id<Of>(1);
    need(found.result, code_text(Of::code));
    return found;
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
    // Number 0 stores the copy as a new record beside the first.
    need(store_record(first_record<SYST::Stored>(), 0), "SYST");
    need(store_record(first_record<TBXF::Stored>(), 0), "TBXF");
    need(store_record(first_record<TBUT::Stored>().set(TBUT::UTCO, "00000002").set(TBUT::UTDE, name), 0),
        "TBUT");
    Record<CMMN::Stored> common = first_record<CMMN::Stored>();
    // The count of companies is raised before the session moves to the second one.
    need(ZRTWrite_CmmnData(common.set(CMMN::companies, common[CMMN::companies] + 1)), "CMMN");
    need(ZRTClientSetCurrentAzienda(2), "the second company");
    // Written after the switch, so that the session stores it as the second company's warehouse.
    write_warehouse("B1", "Magazzino di " + name);
    ignore(ZRTLogout(), "closing");
    release();
}

void Archives::open_previous_year(const std::string& archive)
{
    constexpr int year = 365;
    work_on(archive);
    need(ZRTWrite_Systatus(first_record<SYST::Stored>().set(SYST::previous_year_open)), "SYST");
    need(ZRTWrite_CmmnData(first_record<CMMN::Stored>().set(CMMN::asks_for_year)), "CMMN");
    Record<TBUT::Stored> company = first_record<TBUT::Stored>();
    // The previous year's limits are the current ones less 365, both taken from the record as it
    // was read.
    company.set(TBUT::UTIP, company[TBUT::UTIC] - year).set(TBUT::UTFP, company[TBUT::UTFC] - year);
    // Number 1 replaces the company's own record, where 0 would add another.
    need(store_record(company, 1), "TBUT");
    ignore(ZRTLogout(), "closing");
    release();
}

}
