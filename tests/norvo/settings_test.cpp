// The settings file is a person's own: whatever lies in it, lists and windows open.
#include "card_fixture.h"
#include "kt4/base/memory.h"
#include "kt4/files/preferences.h"
#include "kt4/forms/definitions.h"
#include "norvo/cards/variant_labels.h"
#include "norvo/session/columns.h"
#include "norvo/session/configuration.h"
#include "norvo/shell/settings.h"

#include <cstdlib>
#include <fstream>
#include <map>
#include <set>

namespace norvo {

// Points the configuration and the data folder at the scratch folder, so what a test stores is
// what restore_settings reads. The codes of reported errors are gathered in a static list, because
// the reporter is a lambda without captures and can't reach the fixture.
class Settings : public Cards {
protected:
    Settings()
    {
        setenv("XDG_CONFIG_HOME", scratch.folder.c_str(), 1);
        setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
        // The list is shared by all tests of the fixture, so each begins with an empty one.
        reported.clear();
        install_error_reporter(
            [](std::int32_t, Code context, std::string_view, int) { reported.push_back(context); });
    }
    // The environment and the reporter belong to the process and would otherwise reach the tests
    // that run afterwards.
    ~Settings() override
    {
        unsetenv("XDG_CONFIG_HOME");
        unsetenv("XDG_DATA_HOME");
        install_error_reporter(nullptr);
    }

    static inline std::vector<Code> reported;

    // Writes the record as number 1 of its type and closes the file, ready for the next
    // restore_settings. A failed ASSERT here leaves this helper, not the test that called it.
    void store(Code type, std::span<const std::byte> record)
    {
        SRResFile file;
        ASSERT_GE(
            SR_open_generic_prefs(file, "Norvo_Sa.vprf", {program_folder(), settings_folder()}, 0, {}), 0);
        ASSERT_GE(SR_write_res_in_generic_prefs(file, type, 1, record), 0);
        ASSERT_GE(SR_close_generic_prefs(file), 0);
    }

    // Gives the stored bytes of record 1, or an empty vector where the file has no such record; a
    // missing file fails the expectation.
    std::vector<std::byte> stored(Code type)
    {
        SRResFile file;
        std::span<const std::byte> found;
        EXPECT_GE(SROpenResFile(file, settings_folder() + "/Norvo_Sa.vprf", store_flag::read), 0);
        // The span stays empty when nothing is found. Otherwise its bytes are copied into the
        // result before the file object goes out of scope.
        ignore(SRLoadResource(file, type, 1, found), "empty then");
        return {found.begin(), found.end()};
    }

    // Reads the columns as a list window would get them, from the settings together with the
    // descriptions, and releases the descriptions before returning.
    std::vector<std::string> titles(Code code)
    {
        std::vector<std::string> titles;
        ATTable descriptions;
        EXPECT_TRUE(CdDescPrepare(descriptions).ok());
        for (const IndexColumn& column : stored_columns(archive(code), descriptions))
            titles.push_back(column.title);
        ATUnload(descriptions);
        return titles;
    }
};

TEST_F(Settings, lists_keep_the_columns_that_were_chosen_through_damage_to_others)
{
    restore_settings();
    const auto at_first = titles(id("DBCF"));
    const auto of_zones = titles(id("TBZO"));
    ASSERT_GT(at_first.size(), 2u);
    // The shortened list goes through the file: keep_columns writes it, and the restore reads it
    // back. The zones were not touched and must come back as they were.
    getnamedarchinfo(id("DBCF"))->columns.resize(2);
    keep_columns();
    restore_settings();
    EXPECT_EQ(titles(id("DBCF")).size(), 2u);
    EXPECT_EQ(titles(id("TBZO")), of_zones);

    const std::vector<std::byte> sound = stored(id("SHIX"));
    ASSERT_EQ(sound.size(), 21252u);
    // Changes four bytes in a copy, so the sound record serves for all the damages.
    const auto damaged = [&](std::size_t place, std::int32_t value) {
        std::vector<std::byte> record = sound;
        store_little<std::int32_t>(&record[place], value);
        return record;
    };
    // The version takes the bytes 0 to 3 and the first archive's entry begins at 4 with its code,
    // so its first column and its count stand at 8 and 10. 0x7FFF7FFF makes both 32767, and -1
    // makes both -1.
    constexpr std::size_t first_range = 8, version = 0;
    // Two impossible ranges, an unknown version, a record cut to 100 bytes and an empty one must
    // all lead back to the program's own columns.
    for (const auto& record : {damaged(first_range, 0x7FFF7FFF), damaged(first_range, -1),
             damaged(version, 7), std::vector<std::byte>(100), std::vector<std::byte>()}) {
        store(id("SHIX"), record);
        restore_settings();
        EXPECT_EQ(titles(id("DBCF")), at_first) << "the program's own";
        // The exchange empties the list while reading it, so the second restore shows whether the
        // same damage is reported again.
        EXPECT_EQ(std::exchange(reported, {}), std::vector {id("SHIX")});
        restore_settings();
        EXPECT_TRUE(reported.empty()) << "once";
    }
    // 96 entries of 8 bytes follow the 4 of the version: 4 + 96 * 8 = 772, where the columns
    // begin.
    constexpr std::size_t first_column = 772;
    store(id("SHIX"), damaged(first_column, 99));  // a path of 99 steps
    restore_settings();
    // One bad column need not bring back the program's own list; it is enough that the window
    // still has columns.
    EXPECT_FALSE(titles(id("DBCF")).empty());
}

TEST_F(Settings, columns_of_the_version_before_get_the_list_that_came_later)
{
    std::vector<std::byte> old(21252);
    store_little<std::int32_t>(old.data(), 0x10018);
    // Writes one entry of 8 bytes: the code, the first column and the number of columns. Entry 0
    // stands at 4, entry 62 at 4 + 62 * 8 = 500.
    const auto set_archive = [&](std::size_t entry, Code code, std::int16_t first, std::int16_t count) {
        std::byte* at = &old[4 + entry * 8];
        store_little<Code>(at, code);
        store_little<std::int16_t>(at + 4, first);
        store_little<std::int16_t>(at + 6, count);
    };
    // Made-up codes, all different and without columns, fill the entries 0 to 61; the first is
    // then replaced by DBCF with a single column.
    for (std::size_t entry = 0; entry < 62; ++entry)
        set_archive(entry, id("DBXX") + static_cast<Code>(entry), 0, 0);
    set_archive(0, id("DBCF"), 0, 1);
    // The first column is a path of one step, so a single field code follows its length.
    store_little<std::int32_t>(&old[772], 1);
    store_little<Code>(&old[776], id("CFDE"));
    store(id("SHIX"), old);
    restore_settings();
    // The record is refused while entry 62 is empty. The program's own columns then apply, and
    // there are more of them than the one stored here.
    EXPECT_GT(titles(id("DBCF")).size(), 1u) << "without its last archive it is no such record";

    // With DBDI in entry 62 the same bytes count as a record of the older version, and the one
    // column chosen for DBCF is respected.
    set_archive(62, id("DBDI"), 1, 10);
    store(id("SHIX"), old);
    restore_settings();
    EXPECT_EQ(titles(id("DBCF")).size(), 1u);
    // Writing again brings the record to version 0x10019, and among its 96 entries there is now
    // one for DBIL, which the old record lacked.
    keep_columns();
    const std::vector<std::byte> now = stored(id("SHIX"));
    EXPECT_EQ(load_little<std::int32_t>(now.data()), 0x10019);
    bool has_operations = false;
    for (std::size_t entry = 0; entry < 96; ++entry)
        has_operations |= load_little<Code>(&now[4 + entry * 8]) == id("DBIL");
    EXPECT_TRUE(has_operations);
}

TEST_F(Settings, the_configuration_keeps_to_its_ranges)
{
    restore_settings();
    // Reads a whole number straight from its offset in the configuration, two bytes long unless
    // told otherwise.
    const auto at = [](std::uint16_t offset, std::uint16_t length = 2) {
        return configured({0, offset, length, item_type::integer});
    };
    // There is no settings file yet, so the restore has to supply the values itself and also write
    // them.
    EXPECT_EQ(configured(configuration::status_seconds), 4);
    EXPECT_EQ(stored(id("CPGM")).size(), configuration_length) << "a first start writes it";

    // Values just inside and just outside the limits. At offset 100 a 39 becomes 10 although 40 is
    // nearer and allowed, so a wrong value gets a fixed one and not the closest limit. 10485761 is
    // one more than 10 * 1024 * 1024. The -7 at offset 56 shows that a negative number may stay.
    const struct {
        std::uint16_t offset;
        std::uint16_t length;
        std::int32_t stored;
        std::int32_t expected;
    } cases[] = {{100, 2, 39, 10}, {100, 2, 10, 10}, {100, 2, 40, 40}, {118, 2, 0, 4}, {130, 4, 0, 0},
        {130, 4, -1, 25}, {134, 4, 10485761, 307200}, {56, 2, -7, -7}};
    for (const auto& c : cases) {
        // The cases work on one shared configuration, so each sets its own value right before the
        // check.
        configure({0, c.offset, c.length, item_type::integer}, c.stored);
        velto_sa_validate_conf_pgm();
        EXPECT_EQ(at(c.offset, c.length), c.expected) << c.offset << ": " << c.stored;
    }

    // A record of version 0x10001 is taken over: the number at 60 survives, while those at 128 and
    // 144 are set to 0 and 2000 whatever was stored.
    configure(configuration::version, 0x10001);
    configure({0, 60, 2, item_type::integer}, 321);
    configure({0, 128, 2, item_type::integer}, 5);
    configure({0, 144, 4, item_type::integer}, 400);
    store(id("CPGM"), conf_pgm);
    restore_settings();
    EXPECT_EQ(at(60), 321);
    EXPECT_EQ(at(128), 0);
    EXPECT_EQ(at(144, 4), 2000);

    // Version 0x10002 is not taken over. The configuration begins anew, and the refused record
    // goes whole into the backup file, where its version can still be read.
    configure(configuration::version, 0x10002);
    store(id("CPGM"), conf_pgm);
    restore_settings();
    EXPECT_EQ(at(60), 0) << "begins anew";
    SRResFile backup;
    std::span<const std::byte> kept;
    ASSERT_GE(SROpenResFile(backup, settings_folder() + "/Backup_Norvo_Sa.vprf", store_flag::read), 0);
    ASSERT_GE(SRLoadResource(backup, id("CPGM"), 1, kept), 0);
    EXPECT_EQ(load_little<std::int32_t>(kept.data()), 0x10002);
    // The list holds a single code, so taking over version 0x10001 before was not reported as an
    // error.
    EXPECT_EQ(reported, std::vector {id("CPGM")});

    // The mask loses the ledger, which is not among the modules, and keeps trade, which is in
    // both. Lots is a module but is not added to the mask.
    configure(configuration::modules, module_bit::trade | module_bit::lots);
    configure(configuration::menu_mask, module_bit::ledger | module_bit::trade);
    store(id("CPGM"), conf_pgm);
    restore_settings();
    EXPECT_EQ(configured(configuration::menu_mask), module_bit::trade);
}

TEST_F(Settings, the_database_gets_its_parts_of_the_configuration)
{
    // Fills in the starting values; the 307200 expected in the server's part comes from here, as
    // the test doesn't set it.
    init_confpgm();
    configure(configuration::variants, 0x2040);
    configure({0, 196, 4, item_type::integer}, 77);
    configure({0, 1426, 2, item_type::integer}, 88);
    const auto client = convert_CPGMtoCLCP();
    // The lengths are fixed layouts: the number 77 fills the client's last four bytes, 32 to 35,
    // and the 88 the server's last two, 1200 and 1201.
    ASSERT_EQ(client.size(), 36u);
    EXPECT_EQ(load_little<std::int16_t>(&client[6]), 0x2040);
    EXPECT_EQ(load_little<std::int32_t>(&client[32]), 77);
    const auto server = convert_CPGMtoSRCP();
    ASSERT_EQ(server.size(), 1202u);
    EXPECT_EQ(load_little<std::int16_t>(&server[34]), 0x2040);
    EXPECT_EQ(load_little<std::int32_t>(&server[56]), 307200);
    EXPECT_EQ(load_little<std::int32_t>(&server[98]), 77);
    EXPECT_EQ(load_little<std::int16_t>(&server[1200]), 88);
}

// A head with the count and the format, then the members with the edges of their windows.
static std::vector<std::byte> window_places(
    std::int32_t count, std::int16_t format, std::initializer_list<int> members)
{
    // One slot of 12 bytes for the head and one for each member: two members make 36 bytes. The
    // bytes not written stay 0, among them the first two edges of each window.
    std::vector<std::byte> table(12 * (members.size() + 1));
    store_little<std::int32_t>(table.data(), count);
    store_little<std::int16_t>(&table[4], format);
    std::size_t at = 12;
    for (const int member : members) {
        store_little<std::int32_t>(&table[at], member);
        store_little<std::int16_t>(&table[at + 8], 300);
        store_little<std::int16_t>(&table[at + 10], 400);
        at += 12;
    }
    return table;
}

TEST_F(Settings, windows_come_back_unless_their_table_is_damaged)
{
    // A count above the members present is damage and restores nothing: 3 would need 48 bytes, and
    // the table has 36. A smaller count restores just that many. Under the formats 0 and 377 one
    // of the listed members is dropped while the others come back. Seven bytes can't even hold a
    // head.
    const struct {
        std::vector<std::byte> table;
        std::int32_t restored;
    } cases[] = {
        {window_places(2, 378, {3, 128}), 2},
        {window_places(1, 378, {3, 128}), 1},
        {window_places(3, 378, {3, 128}), 0},
        {window_places(-1, 378, {3, 128}), 0},
        {window_places(2, 0, {3, 138}), 1},
        {window_places(3, 377, {3, 138, 154}), 2},
        {std::vector<std::byte>(7), 0},
    };
    for (const auto& c : cases) {
        store(id("PRCT"), c.table);
        restore_settings();
        // Saving writes the table from what was restored, so the count at its head tells how many
        // windows came back. All cases run in one process: an expected 0 also means that the
        // windows of the case before are gone.
        save_settings();
        EXPECT_EQ(load_little<std::int32_t>(stored(id("PRCT")).data()), c.restored);
    }
}

using Names = std::set<std::string>;

// What this firm calls otherwise in a form.
static Names names_of_variant(std::int32_t number)
{
    forms::Form form;
    EXPECT_GE(forms::load(id("FORM"), number, forms::read_form, form), 0);
    Names names;
    // label_of_variant answers with the label itself where the firm has no name of its own, so
    // just the changed ones are gathered. As a set they have no order, and a name on two fields
    // counts once.
    for (const forms::FormField& field : form.fields)
        if (const std::string name = label_of_variant(number, field.label); name != field.label)
            names.insert(name);
    return names;
}

TEST_F(Settings, texts_are_found_where_they_were_kept)
{
    const std::string companies = scratch / "companies";
    // The fixture gives settings and data the same folder; here they part, so a file beside the
    // data is not the settings file.
    setenv("XDG_DATA_HOME", companies.c_str(), 1);
    // The name differs from that of the settings file in its first letters' case. The stream is a
    // temporary, so the file is closed before the text is kept.
    std::ofstream(program_folder() + "/norvo_sa.vprf") << "another file, in small letters";
    ASSERT_GE(keep_text_in_prefs(id("usr "), "Anna"), 0);
    EXPECT_EQ(get_ctring_from_prefs(id("usr ")), "Anna");
}

TEST_F(Settings, some_firms_have_labels_of_their_own)
{
    constexpr std::int32_t article = 14505, deposits = 4502, order = 5572;
    init_confpgm();
    // Without variants the labels stay as the form has them, which shows that the names below come
    // from the bits set next.
    for (const std::int32_t form : {article, deposits, order})
        EXPECT_EQ(names_of_variant(form), Names()) << form;
    configure(configuration::more_variants, 0x10);
    configure(configuration::variants, 0x100);
    EXPECT_EQ(names_of_variant(article), (Names {"P.Inner", "Vol.Inner", "Qta Master", "Barcode Master"}));
    EXPECT_EQ(names_of_variant(order),
        (Names {"Sospeso?", "Rich.Collaudo?", "Master Disk?", "Note Consip", "Termine Max", "Tckt Tlvnk",
            "Num.Spedizione", "TelRef"}));
    // Replaces 0x10 in this field, while the 0x100 in the other stays set.
    configure(configuration::more_variants, 0x8);
    EXPECT_EQ(names_of_variant(deposits), (Names {"Scorta minima"}));
}

}
