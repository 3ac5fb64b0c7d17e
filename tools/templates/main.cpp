// Makes the archive that new companies start from: norvo-template DATA_FOLDER NAME ARCHIVE.SOLV
#include "database/client.h"
#include "database/engine.h"
#include "tools/compiler/source.h"
#include "tools/compiler/template.h"

#include <filesystem>
#include <iostream>

static void check(Result result, const std::string& what)
{
    if (result < 0)
        throw compiler::Refusal {what + " failed with " + std::to_string(result)};
}

static void make(const std::string& sources, const std::string& name, const std::string& archive)
{
    const std::vector<compiler::SeedRecord> records = compiler::read_template(sources, name);
    std::filesystem::create_directories(std::filesystem::path(archive).parent_path());
    std::filesystem::remove(archive);
    check(database::create_archive(archive), archive);
    check(ZRTServerLoadCompanyEx(archive, 0, 0, 0), archive);
    check(ZRTInternalLogin(0), "the log-in");
    check(ZRTClientSetCurrentAzienda(1), "the first company");
    check(ZRTSetJournalMode(0), "the journal");  // a new company's begins with its own first day
    for (const compiler::SeedRecord& record : records)
        check(ZRTPutRecordFromRecID(record.archive, 0, record.bytes),
            "a record of " + code_text(record.archive));
    check(ZRTLogout(), "the log-out");
    ZRTServerUnloadCompany(0, 0);
}

int main(int argc, char** argv)
{
    if (argc != 4) {
        std::cerr << "norvo-template DATA_FOLDER NAME ARCHIVE.SOLV\n";
        return 2;
    }
    try {
        make(argv[1], argv[2], argv[3]);
    } catch (const compiler::Refusal& refusal) {
        std::cerr << refusal.message << '\n';
        std::filesystem::remove(argv[3]);
        return 1;
    }
    return 0;
}
