/*
 * Drives the settings panel without a window and looks at what it leaves behind. In each test
 * prepare() fills the options from what is stored, the test changes a few of them, and refusal()
 * judges them or run() writes them back. The results are read from conf_pgm, the printer entries,
 * the preferences or the service port, often through a second prepare(). The configuration is
 * shared by the whole process, so the fixture calls init_confpgm() after each test.
 */
#include "norvo/upkeep/program_settings.h"

#include "database/network/meeting.h"
#include "norvo/prints/page_styles.h"
#include "norvo/prints/printers.h"
#include "norvo/session/company_records.h"
#include "norvo/session/preferences.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "panels/XAZI.h"
#include "rules/user_operations.h"
#include "tests/norvo/card_fixture.h"

#include <random>

namespace norvo {

class Installation : public Cards {
protected:
    ~Installation() override { init_confpgm(); }
};

TEST_F(Installation, changes_only_what_the_person_changed)
{
    // A fixed seed, so that a round that fails does so again with the same bytes.
    std::mt19937 random(3);
    for (int round = 0; round < 20; ++round) {
        // Noise in every byte shows up whatever the panel rewrites without being asked. It is
        // validated before the snapshot, or corrections made by the validation would look like
        // changes by the panel.
        std::ranges::generate(conf_pgm, [&] { return static_cast<std::byte>(random()); });
        velto_sa_validate_conf_pgm();  // as at every start
        const auto before = conf_pgm;
        ProgramSettings panel;
        panel.prepare();
        panel.options.area_rows = !panel.options.area_rows;
        panel.options.server_address = "192.168.1.10";
        EXPECT_EQ(panel.refusal().code, 0);
        ASSERT_EQ(panel.run(panel.options), 0);

        const auto after = std::exchange(conf_pgm, before);
        configure(configuration::variants, configured(configuration::variants) ^ 0x40);
        configure(configuration::server_address, static_cast<std::int32_t>(0xC0A8010A));
        EXPECT_TRUE(after == conf_pgm) << "round " << round;
    }
}

TEST_F(Installation, keeps_a_character_printer_with_its_form)
{
    // The form length isn't stored as typed: 20 lines become -20 and 72 become 6. The second panel
    // must turn both back into the number that the person typed.
    for (const auto& [lines, stored] : {std::pair {20, -20}, {72, 6}}) {
        ProgramSettings panel;
        panel.prepare();
        panel.options.model3 = 3;
        panel.options.lines3 = lines;
        panel.options.wide3 = true;
        ASSERT_EQ(panel.run(panel.options), 0);

        const PrinterEntry entry = printer_entry(3);
        EXPECT_FALSE(entry.is_page_printer);
        EXPECT_EQ(get_offset_from_printerid(entry.direct_printer), 2);
        EXPECT_EQ(entry.form_length, stored);
        // The neighbouring printer must stay as it was.
        EXPECT_TRUE(printer_entry(2).is_page_printer);
        ProgramSettings again;
        again.prepare();
        EXPECT_TRUE(again.options == panel.options);
    }
}

TEST_F(Installation, page_formats_of_the_orientations_go_with_their_switch)
{
    using configuration::style_for_each_orientation;
    // It must differ from the margin of the default style, or the last check couldn't tell the two
    // apart.
    constexpr int margin = 9;
    configure(style_for_each_orientation, 1);
    set_page_style(Medium::paper, true, {{842, 595}, {margin, margin, margin, margin}});
    ASSERT_GE(change_preferences(save_page_styles), 0);
    ProgramSettings panel;
    panel.prepare();
    panel.options.style_for_each_orientation = false;
    ASSERT_EQ(panel.run(panel.options), 0);

    SRResFile file;
    ASSERT_GE(open_preferences(file), 0);
    restore_page_styles(file);  // as at the next start
    // Switched on again so that the question is about the orientation's own style. Its margin of 9
    // must be gone from the preferences, not merely hidden by the switch.
    configure(style_for_each_orientation, 1);
    EXPECT_NE(page_style(Medium::paper, true).margins.top, margin);
}

TEST_F(Installation, offers_to_post_documents_to_whoever_may_decide_it)
{
    company_status().set(SYST::posts_to_accounts, false);
    set_company_open(true);
    // With the right to this operation the person is told or asked something when the ledger menu
    // is turned on; without it the panel stays silent. It succeeds both times.
    for (const int rights : {right::any, 0}) {
        const rules::ListedOperation listed[] = {{XAZI::Options::code, static_cast<std::uint16_t>(rights)}};
        rules::list_operations(RecordRef<TBPU::Stored>(zrt_udp.user), listed);
        // The round before has turned it on, and the offer needs a change from off to on.
        turn(program_option::ledger_menu, false);
        ProgramSettings panel;
        panel.prepare();
        panel.options.ledger_menu = true;
        const Unattended desk;
        EXPECT_EQ(panel.run(panel.options), 0);
        EXPECT_EQ(desk.said.empty(), rights == 0);
    }
    set_company_open(false);
}

TEST_F(Installation, serves_at_the_port_that_the_person_types)
{
    const std::uint16_t usual = database::service_port(0);
    // Zero stands for the usual port and must come back as zero, not as that port's number. 65535
    // is the highest port and would turn negative in a signed field of 16 bits.
    for (const auto& [typed, served] : {std::pair(1200, 1200), {65535, 65535}, {0, int {usual}}}) {
        ProgramSettings panel;
        panel.prepare();
        panel.options.server_port = typed;
        ASSERT_EQ(panel.run(panel.options), 0);
        EXPECT_EQ(database::service_port(configured(configuration::server_port)), served);
        panel.prepare();
        EXPECT_EQ(panel.options.server_port, typed);
    }
}

TEST_F(Installation, a_folder_that_is_away_today_keeps_nobody_from_other_settings)
{
    // A stored folder that can't be found is accepted as long as nobody changes it. One that is
    // typed now has to exist.
    ASSERT_TRUE(keep_text_in_prefs(id("path"), "/unplugged").ok());
    ProgramSettings panel;
    panel.prepare();
    panel.options.area_rows = !panel.options.area_rows;
    EXPECT_EQ(panel.refusal().code, 0);
    panel.options.data_folder = "/missing";
    EXPECT_NE(panel.refusal().code, 0);
    // Emptied so that later tests don't find this folder in the preferences.
    EXPECT_TRUE(keep_text_in_prefs(id("path"), "").ok());
}

TEST_F(Installation, takes_only_whole_addresses)
{
    ProgramSettings panel;
    panel.prepare();
    // Three parts, a part beyond 255, a name and five parts: each must be refused.
    for (const char* address : {"192.168.1", "192.168.1.256", "server", "1.2.3.4.5"}) {
        panel.options.server_address = address;
        EXPECT_NE(panel.refusal().code, 0) << address;
    }
}

}
