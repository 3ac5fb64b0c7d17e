// The company that the wizard offers ready for work: each of its cards could have been typed by a person.
#include "card_fixture.h"
#include "norvo/cards/card.h"

namespace norvo {

class Preset : public Cards {
protected:
    Preset()
        : Cards("preset")
    {
    }
};

TEST_F(Preset, every_card_passes_its_own_rules)
{
    int checked = 0;
    for (const auto& archive : zrt_udp.registry) {
        const std::string name = code_text(archive->code);
        // Record numbers may have gaps, so a card that cannot be shown is skipped and does not end
        // the loop. This limit must stay above the highest number in the preset.
        constexpr int more_than_any = 60;
        for (int record = 1; record <= more_than_any; ++record) {
            Sheet sheet(*archive);
            if (sheet.card.show(record) != 0)
                continue;
            ASSERT_GE(sheet.card.edit(), 0) << name;
            const std::string code = std::to_string(record);
            for (const Kt2DataItem& item : sheet.form().items) {
                // The key field is passed over and counts as 0; the other fields on the form are
                // reported as changed, as if just typed.
                const bool refusable = item.id != key_field(*archive).id;
                const std::int32_t answer = refusable ? sheet.card.field_changed(item.id) : 0;
                EXPECT_EQ(answer, 0) << name << ' ' << code << ' ' << code_text(item.id);
            }
            constexpr std::int32_t changes_nowhere = -2309;  // a warehouse
            const std::int32_t answer = sheet.card.check();
            EXPECT_TRUE(answer == 0 || answer == changes_nowhere) << name << ' ' << code << ' ' << answer;
            ++checked;
        }
    }
    // Without this the test would also pass if no card could be shown at all.
    EXPECT_GT(checked, 150);
}

}
