/*
 * Drives lists and cards as a user does, by keys, clicks and buttons. A test opens the customer
 * list and plays steps in order; a sees step checks what the steps before it left on the screen,
 * and plain functions stand between them for events from outside, such as another session's write.
 * The fixture switches on automatic codes, so customers are numbered C00001, C00002 and so on as
 * they are added, and the scripts count on that. Two tests go through the whole registry instead.
 */
#include "database/engine_call.h"
#include "database/marks.h"
#include "desk_fixture.h"
#include "kt4/base/memory.h"
#include "kt4/platform/events.h"
#include "norvo/accounting/customers.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/find.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/opening.h"
#include "norvo/session/field_text.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/SYST.h"
#include "records/TBRG.h"

namespace norvo {

using platform::Key;
using platform::modifier::command;

class CardWindows : public Desk {
protected:
    CardWindows()
    {
        zrt_udp.status_table = {{id("DBCF"), 0, 0, true}};
        // Follows the change to the status table, so that the registry takes it in.
        refresh_registry();
        store_little<std::int16_t>(SYST::automatic_codes.in(std::span<std::byte>(zrt_udp.status)).data(), 1);
        // The status goes to the database after the flag is set in memory, so both hold the same
        // value.
        EXPECT_GE(ZRTPutRecordFromRecID(id("SYST"), 1, zrt_udp.status), 0);
        EXPECT_GE(ZRTPutRecordFromRecID(id("CMMN"), 1, zrt_udp.common), 0);
    }

    void add(const std::string& name)
    {
        // Tab skips the code, which is filled in already. Saving starts the next new card, so
        // Escape is needed to return to the list, and it raises no question because nothing was
        // typed.
        play({type("N", command), key(Key::tab), type(name), type("S", command), key(Key::escape)});
    }
};

TEST_F(CardWindows, a_customer_lives_by_the_keyboard_alone)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    // The code on screen moves on to C00002 as soon as C00001 is saved, because the window goes
    // straight to the next new card.
    play({type("N", command), sees("Codice", "C00001"), key(Key::tab), type("Ferramenta Bianchi"),
        type("S", command), sees("Codice", "C00002"), sees("", "Salvato C00001"), key(Key::escape),
        sees("", "C00001 Ferramenta Bianchi")});
    // Looked at, changed, and the change thrown away
    play({key(Key::enter), sees("Ragione sociale", "Ferramenta Bianchi"), press("Modifica"), key(Key::tab),
        type("Rossi"), sees("Seconda riga", "Rossi"), key(Key::escape),
        sees("", "Ferramenta Bianchi\nLa scheda è stata modificata. Vuoi abbandonare le modifiche?"),
        press("Abbandona"), sees("Seconda riga", ""), key(Key::escape)});
    // Deleted
    play({press("Elimina"),
        sees("", "Clienti e fornitori: C00001 Ferramenta Bianchi\n\nVuoi davvero eliminare questa scheda?"),
        press("Elimina"), sees("", "Nessuna scheda: premi Nuovo per crearne una")});
}

TEST_F(CardWindows, changes_are_asked_about_before_their_card_is_deleted)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    add("Bianchi");
    // The function brings the list forward while the changed card stays open behind it. Elimina
    // then raises two questions in a fixed order: first the fate of the changes, then the deletion
    // itself.
    play({key(Key::enter), press("Modifica"), key(Key::tab), type("Rossi"),
        [this] { MBExec(archive(id("DBCF")).definition->list_member, MBMessage::select); }, press("Elimina"),
        sees("", "Bianchi\nLa scheda è stata modificata. Vuoi abbandonare le modifiche?"), press("Abbandona"),
        sees("", "Clienti e fornitori: C00001 Bianchi\n\nVuoi davvero eliminare questa scheda?"),
        press("Elimina"), sees("", "Nessuna scheda: premi Nuovo per crearne una")});
}

TEST_F(CardWindows, a_card_that_is_closed_behind_its_list_comes_forward_to_ask)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    add("Bianchi");
    const ArchiveDef& known = *archive(id("DBCF")).definition;
    // The window is looked up when the step runs, since the card is not open yet at this point.
    // The event goes through the queue like a click on the close box.
    const auto close_box = [&] {
        platform::enqueue(
            {.kind = platform::EventKind::close_window, .window = MBMemberPtr(known.card_member)->window});
    };
    // The list is in front when the card is told to close. Going back must show the card with
    // Rossi still typed in it.
    play({key(Key::enter), press("Modifica"), key(Key::tab), type("Rossi"),
        [&] { MBExec(known.list_member, MBMessage::select); }, close_box,
        sees("", "Bianchi\nLa scheda è stata modificata. Vuoi abbandonare le modifiche?"),
        press("Torna alla scheda"), sees("Seconda riga", "Rossi")});
}

TEST_F(CardWindows, one_hit_opens_its_card_and_several_become_the_list)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    // Added in this order they become C00001, C00002 and C00003.
    for (const char* name : {"Bianchi", "Rossi", "Bianco"})
        add(name);
    const auto find = [this](std::string text) {
        play({type("F", command), key(Key::tab), key(Key::down), type(std::move(text)), key(Key::enter)});
    };
    // Case does not matter: bian finds Bianchi and Bianco, so the list shows two.
    find("bian");
    play({sees("", "C00003 Bianco"), sees("", "2")});
    // They stay the list while one after the other is changed.
    play({key(Key::enter), press("Modifica"), key(Key::tab), key(Key::tab), type("Forli"), type("S", command),
        key(Key::escape), sees("", "2")});
    // The single hit opens as a card, without a stop at the list.
    find("ross");
    play({sees("Ragione sociale", "Rossi")});
    // Also from a card whose list was closed
    MBExec(archive(id("DBCF")).definition->list_member, MBMessage::close);
    find("bian");
    play({sees("", "C00003 Bianco"), sees("", "2")});
}

TEST_F(CardWindows, a_code_is_looked_up_in_its_table)
{
    // The table needs its entry DT before the customer's field can offer it.
    Sheet group(archive(id("TBRG")));
    group.card.start_new();
    group.type(TBRG::CGCD, "DT");
    group.type(TBRG::CGDE, "Dettaglianti");
    ASSERT_GT(group.card.save(), 0);
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    // XX is not in the table, so leaving the field gives a message. F4 then opens the table from
    // the field, and Enter brings the chosen code back into it.
    play({type("N", command), press("Condizioni"), key(Key::tab), type("XX"), key(Key::tab),
        sees("Gruppo", "Nessuna voce “XX” in Gruppi di clienti e fornitori"), key(Key::f4),
        sees("", "DT Dettaglianti"), key(Key::enter), sees("Gruppo", "DT")});
}

TEST_F(CardWindows, notes_open_the_card_for_changes)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    add("Bianchi");
    // Clicking Note is enough to begin changing the card; Modifica is not pressed. Shift with
    // Backspace must delete like Backspace alone: agostO loses its capital and gets a small o.
    // Once there are notes, the button carries a dot.
    play({key(Key::enter), click("Note"), type("Chiude in agostO"),
        key(Key::backspace, platform::modifier::shift), type("o"), type("S", command), type("S", command),
        click("Note •"), sees("", "Chiude in agosto"), key(Key::escape)});
}

// Another user's new card moves all rows behind it.
TEST_F(CardWindows, the_card_in_the_window_stays_the_same_while_others_add_cards)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    add("Bianchi");
    add("Rossi");
    const std::int32_t mine = database::client_session();
    const std::int32_t theirs = ZRTInternalLogin(0);
    const auto somebody_adds = [&](const char* code) {
        // The captures are copied because the step runs after somebody_adds has returned. It
        // switches to the other session for its write and back again, so that the window goes on
        // under its own.
        return [=, this] {
            database::use_client_session(theirs);
            std::vector<std::byte> record(static_cast<std::size_t>(archive(id("DBCF")).record_length));
            store_text(DBCF::CFCD.in(std::span(record)), code);
            EXPECT_GT(ZRTPutRecordFromRecID(id("DBCF"), 0, record), 0);
            database::use_client_session(mine);
        };
    };
    // C00000, C0000 and C000 all sort before C00001, so each new card pushes C00002 down by a row.
    // This happens before editing begins, before the save and before an edit is left, and the
    // window must stay on C00002 throughout.
    play({type("C00002"), key(Key::enter), sees("Ragione sociale", "Rossi"), somebody_adds("C00000"),
        press("Modifica"), sees("Codice", "C00002"), key(Key::tab), type("Forli"), somebody_adds("C0000"),
        type("S", command), sees("", "Salvato C00002"), sees("Codice", "C00002"), press("Modifica"),
        somebody_adds("C000"), key(Key::escape), sees("Codice", "C00002"), key(Key::escape)});
    database::use_client_session(theirs);
    // Locking from the other session succeeds if the window has let go of both customers.
    for (std::int32_t record = 1; record <= 2; ++record)
        EXPECT_GE(ZRTLock(id("DBCF"), record), 0) << "no lock is left";
    ASSERT_GE(ZRTLogout(), 0);
    database::use_client_session(mine);
}

TEST_F(CardWindows, letters_find_a_row)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    add("Bianchi");
    add("Albini");
    // The typed code moves the list to its row. Albini was added second and so has C00002.
    play({type("C00002"), key(Key::enter), sees("Ragione sociale", "Albini")});
}

TEST_F(CardWindows, a_deleted_card_that_others_need_can_be_restored)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    add("Bianchi");
    std::array<std::byte, 38> discounts {};
    // A discount that names C00001 is what makes this customer needed.
    store_text(DBCS::CScf.in(std::span<std::byte>(discounts)), "C00001");
    ASSERT_GT(ZRTPutRecordFromRecID(id("DBCS"), 0, discounts), 0);
    // Asks the stored record at each call, so it does not depend on what the window shows.
    const auto is_deleted
        = [] { return is_marked(record_with_key(id("DBCF"), key_bytes("C00001")), database::Mark::greyed); };
    // While the discount refers to the customer, the deletion ends in Segna: the record stays and
    // is marked as greyed.
    play({press("Elimina"), press("Segna")});
    EXPECT_TRUE(is_deleted());
    play({press("Ripristina"), press("Ripristina")});
    EXPECT_FALSE(is_deleted());
    // Once nothing needs it any more it can go.
    const auto discounts_go = [] { EXPECT_GE(ZRTDeleteRecordFromRecID(id("DBCS"), 1), 0); };
    // The customer is marked once more, and then the discount goes between two steps. From there
    // Elimina leads to a real deletion, which leaves the list empty.
    play({press("Elimina"), press("Segna"), discounts_go, press("Trova"), key(Key::escape), press("Elimina"),
        press("Elimina"), sees("", "Nessuna scheda: premi Nuovo per crearne una")});
}

TEST_F(CardWindows, every_table_is_searched)
{
    for (const auto& table : zrt_udp.registry) {
        if (!table->is_table() || !table->definition->list_member)
            continue;
        // An entry of zero bytes gives the table something to find; record number 0 asks for a new
        // record.
        std::vector<std::byte> entry(static_cast<std::size_t>(table->record_length));
        ASSERT_GT(ZRTPutRecordFromRecID(table->code, 0, entry), 0);
        // Enter without any text searches for everything. The one entry is a single hit, so its
        // card must open.
        open_find(*table);
        play({key(Key::enter)});
        EXPECT_TRUE(open_card_window(*table)) << code_text(table->code);
        close_windows();
    }
}

TEST_F(CardWindows, a_card_can_be_closed_to_changes)
{
    ASSERT_TRUE(open_and_stack_arch(archive(id("DBCF"))));
    add("Bianchi");
    const auto lock = [this](std::int32_t reason) {
        // The window is fetched when the step runs, since the card is opened by an earlier step of
        // the same script.
        return [=, this] { open_card_window(archive(id("DBCF")))->card.logic->arch_lock(reason); };
    };
    // Reason 0 lifts a lock but does not begin a change: the first X is ignored until Modifica is
    // pressed. With -2085 the second X is refused in the middle of editing, and after another 0
    // the third is taken.
    play({key(Key::enter), lock(0), type("X"), sees("Ragione sociale", "Bianchi"), press("Modifica"),
        key(Key::tab), lock(-2085), type("X"), sees("Seconda riga", ""), lock(0), type("X"),
        sees("Seconda riga", "X")});
}

TEST_F(CardWindows, every_list_and_every_card_opens)
{
    for (const auto& archive : zrt_udp.registry) {
        const ArchiveDef& known = *archive->definition;
        // A member of 0 means that the archive has no such window, and it is skipped below.
        const std::pair<int, int> windows[]
            = {{known.list_member, known.list_window}, {known.card_member, known.card_window}};
        for (const auto& [member, number] : windows) {
            if (!member)
                continue;
            MBExec(member, MBMessage::open, 0, number);
            EXPECT_NE(MBMemberPtr(member)->window, nullptr) << code_text(archive->code) << ' ' << number;
            MBExec(member, MBMessage::close);
        }
    }
}

}
