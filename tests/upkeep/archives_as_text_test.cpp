// Every record of a firm's books can be written as a line of text and read into a blank one.
#include "database/company_file.h"
#include "kt4/base/integer.h"
#include "kt4/base/text.h"
#include "kt4/files/record_text.h"
#include "kt4/files/replace.h"
#include "tests/norvo/card_fixture.h"
#include "tests/norvo/filled_record.h"

#include <random>

namespace norvo {

namespace {

// A 0 has no decimals to keep. Of an amount in two currencies the file has the euro, with those that euros
// have; the lire follow from them.
bool is_same(std::span<const std::byte> a, std::span<const std::byte> b, std::uint16_t type)
{
    // The last 8 bytes must be equal as decimals. Of the first 8 it only matters whether bytes 1
    // to 7 are zero on both sides, so first halves of 1000 and 2000 pass if the last halves agree.
    if (type == item_type::raw && a.size() == 16)
        return rules::Dec(a.last(8)) == rules::Dec(b.last(8))
            && is_zero(a.subspan(1, 7)) == is_zero(b.subspan(1, 7));
    // Byte 0 is left out only when both amounts are zero; for any other amount it has to match as
    // well.
    return std::ranges::equal(a, b)
        || (type == item_type::fixed && is_zero(a.subspan(1)) && is_zero(b.subspan(1)));
}

class RecordsAsText : public Cards {
protected:
    RecordsAsText()
        : Cards("booked")
        , books(copy_of_seed())
    {
    }

    // Runs while books is being initialised, before differ, checked and random exist, so it must
    // not touch them. copy_file refuses an existing target, so one scratch folder takes one copy.
    std::string copy_of_seed()
    {
        const std::string path = scratch / "Copia.SOLV";
        std::filesystem::copy_file(resource_file("seeds/booked.SOLV"), path);
        return path;
    }

    std::vector<std::vector<std::byte>> records_of(const database::Archive& archive)
    {
        // The filled record comes first, so an archive without entries in the books still has one
        // record to compare.
        std::vector<std::vector<std::byte>> records {filled_record(archive)};
        for (const std::int32_t home : {0, 1}) {
            const database::OwnedArchive owned {&archive, home};
            for (const database::Entry& entry :
                books.entries_after(owned, database::by_id, database::before({}), 10'000))
                if (auto record = books.record(owned, entry.id))
                    records.push_back(std::move(*record));
        }
        return records;
    }

    // Whatever lies in a file: it is read to its end, or refused.
    void read_damaged(const IEMType& type, const Kt2Image& image, std::int32_t variant, std::string text)
    {
        constexpr std::string_view blows = "\t\r\n\0-9x\xFF";
        // text is the caller's by value, so cutting and overwriting it here leaves the original
        // alone. The cut may fall in the middle of a line.
        text.resize(std::min<std::size_t>(text.size(), 20'000));
        for (std::size_t blow = 0; blow < 30 && !text.empty(); ++blow)
            text[random() % text.size()] = blows[random() % blows.size()];
        const std::string path = scratch / "damaged.txt";
        ASSERT_GE(replace_file(path, std::as_bytes(std::span(text))), 0);
        RecordText file;
        ASSERT_EQ(file.open(path), 0);
        // Nothing is asserted about the records themselves. The bound ends the loop even if the
        // reader never reports an end.
        for (int records = 0; records < 2000; ++records) {
            const std::int32_t found = variant < 0 ? variant : IEMGetVariant(type, file);
            if ((variant >= 0 && found < 1) || !IEMCopyTypeVariant(type, file, image, found).ok())
                break;
        }
    }

    // Fields whose bytes come back as others.
    void check(const database::Archive& archive, const IEMType& type, std::int32_t variant)
    {
        const std::vector<Kt2DataItem> layout = layout_of(archive.fields);
        const auto originals = records_of(archive);
        std::vector<std::byte> blank(archive.length);
        // Variants count from 1: variant 2 takes variants[1], while -1 takes the type's own
        // columns.
        const auto& columns = variant < 0 ? type.columns : type.variants[variant - 1];
        std::string text;
        // Each record is copied, so originals keeps the bytes to compare with. The loop further
        // down reads the lines back in this same order.
        for (auto record : originals)
            ASSERT_EQ(IEMExpTypeVariant(type, {layout, record}, variant, text), 0);
        const std::string path = scratch / "records.txt";
        ASSERT_GE(replace_file(path, std::as_bytes(std::span(text))), 0);
        RecordText file;
        ASSERT_EQ(file.open(path), 0);
        // This writes and opens a different file, so the one opened above still stands at its
        // first record.
        read_damaged(type, {layout, blank}, variant, text);
        for (const auto& original : originals) {
            std::vector<std::byte> back(original.size());
            const Kt2Image image {layout, back};
            ZeroKt2Image(image);
            const std::int32_t found = variant < 0 ? variant : IEMGetVariant(type, file);
            ASSERT_EQ(found, variant);
            ASSERT_EQ(IEMCopyTypeVariant(type, file, image, variant), 0)
                << code_text(archive.code) << file.record();
            // Only fields that have a column are compared.
            for (const IEMColumn& column : columns) {
                const auto id = static_cast<Code>(column.path[0]);
                const auto field = std::ranges::find(archive.fields, id, &Field::id);
                const auto before = field->in(std::span(original));
                const auto after = field->in(std::span<const std::byte>(back));
                // Counted per field rather than asserted, so one run names every field that
                // differs: three records off in one field give that key a 3.
                if (!is_same(before, after, field->type))
                    ++differ[code_text(archive.code) + '.' + code_text(id)];
            }
            ++checked;
        }
    }

    database::CompanyFile books;
    std::map<std::string, int> differ;
    int checked = 0;
    // A fixed seed, so a failure on damaged text can be repeated.
    std::mt19937 random {23};
};

}

TEST_F(RecordsAsText, come_back_as_they_were)
{
    for (const database::Archive& archive : database::archives()) {
        IEMType type;
        // The upper 16 bits come from the id, the lower from the archive: 0xAAAABBBB and
        // 0x11112222 would give 0xAAAA2222.
        const auto name = static_cast<std::int32_t>((id("IM__") & 0xFFFF0000) | (archive.code & 0xFFFF));
        if (archive.fields.empty() || database::is_detail(archive) || !IEMLoadType(type, veltosrb, name).ok())
            continue;
        check(archive, type, -1);
        if (const database::Archive* rows = database::find_archive(archive.rows)) {
            check(archive, type, 1);
            // The rows use the type of the archive they belong to, as its second variant.
            check(*rows, type, 2);
        }
    }
    // Without this the test would pass if no type loaded, since differ would then be empty too.
    EXPECT_GT(checked, 500);
    EXPECT_EQ(differ, (std::map<std::string, int>()));
}

}
