#include "desk_fixture.h"
#include "kt4/base/memory.h"
#include "norvo/accounting/customers.h"
#include "records/DBCF.h"
#include "records/SYST.h"

namespace norvo {

using platform::Key;
using platform::modifier::command;
using platform::modifier::option;

class CardWindows : public Desk {
protected:
    CardWindows()
    {
        static constexpr ArchiveMaker makers[] = {{id("DBCF"), new_customer, nullptr}};
        install_archives(makers);
        zrt_udp.status_table = {{id("DBCF"), 0, 0, true}};
        refresh_registry();
        store_little<std::int16_t>(SYST::STau.in(std::span<std::byte>(zrt_udp.status)).data(), 1);
        EXPECT_GE(ZRTPutRecordFromRecID(id("SYST"), 1, zrt_udp.status), 0);
        EXPECT_GE(ZRTPutRecordFromRecID(id("CMMN"), 1, zrt_udp.common), 0);
    }

    void add(const std::string& name)
    {
        play({type("N", command), key(Key::tab), key(Key::tab), type(name), type("S", command),
            key(Key::escape)});
    }
};

TEST_F(CardWindows, a_customer_lives_by_the_keyboard_alone)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    play({type("N", command), sees("Codice", "C00001"), key(Key::tab), key(Key::tab),
        type("Ferramenta Bianchi"), type("S", command), sees("Codice", "C00002"), sees("", "Salvato C00001"),
        key(Key::escape), sees("", "C00001 Ferramenta Bianchi")});
    // Looked at, changed, and the change thrown away
    play({key(Key::enter), sees("Ragione sociale", "Ferramenta Bianchi"), type("M", option), key(Key::tab),
        key(Key::tab), type("Rossi"), sees("Seconda riga", "Rossi"), key(Key::escape),
        sees("", "Clienti e fornitori: La scheda è stata modificata. Vuoi abbandonare le modifiche?"),
        type("S", option), sees("Seconda riga", ""), key(Key::escape)});
    // Deleted
    play({type("E", option), sees("", "Clienti e fornitori: Vuoi davvero eliminare questa scheda?"),
        type("S", option), sees("", "Nessuna scheda")});
}

TEST_F(CardWindows, letters_find_a_row)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    add("Bianchi");
    add("Albini");
    play({type("C00002"), key(Key::enter), sees("Ragione sociale", "Albini")});
}

}
