#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"

#include "database/archive.h"
#include "norvo/session/unattended.h"
#include "records/DBMG.h"
#include "tests/norvo/card_fixture.h"

#include <fstream>
#include <map>

namespace norvo {

namespace {

class Firm : public Cards {
public:
    explicit Firm(const std::string& seed)
        : Cards(seed)
    {
    }
    void TestBody() override { }
};

std::string text_of(const FileSpec& file)
{
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

using Texts = std::map<std::string, std::string>;

// Without the fields that mean nothing in another company.
Texts texts_of_all(const Scratch& folder)
{
    Texts texts;
    for (const archinfo* archive : archives_as_text(TextWay::in)) {
        TextFields fields = all_text_fields(*archive);
        const auto local = database::find_archive(archive->code)->local;
        std::erase_if(fields, [&](const IndexColumn& field) {
            return std::ranges::count(local, field.item.id, &Field::id) > 0;
        });
        const std::string name = code_text(archive->code);
        const FileSpec file = folder / (name + ".txt").c_str();
        EXPECT_GE(do_export({archive, fields}, file), 0) << name;
        texts[name] = text_of(file);
    }
    return texts;
}

}

TEST(ArchivesAsText, come_back_the_same_in_an_empty_company)
{
    const Scratch folder;
    const Unattended desk;
    Texts before;
    {
        const Firm full("represented");
        auto articles = scan(DBMG::by_code());
        for (auto& article : articles) {
            article.set(DBMG::conversion, 1);  // as its card has it
            EXPECT_GE(store_record(article), 0);
        }
        before = texts_of_all(folder);
    }
    const Firm empty("preset");
    // What refers to another card comes in once that is there.
    for (int round = 0; round < 3; ++round)
        for (const archinfo* archive : archives_as_text(TextWay::in))
            EXPECT_GE(do_import({archive, all_text_fields(*archive)},
                          folder / (code_text(archive->code) + ".txt").c_str()),
                0)
                << code_text(archive->code);
    std::string errors;
    for (const auto& file : std::filesystem::directory_iterator(folder.folder))
        if (file.path().extension() == ".err")
            errors += text_of(file.path());
    const Texts after = texts_of_all(folder);
    for (const auto& [name, text] : before)
        EXPECT_EQ(after.at(name), text) << name << errors;
}

}
