// Character printers and text files: pages of lines and columns. A band doesn't draw its fields there, it
// runs its stream.
#pragma once

#include "kt4/printing/session.h"

namespace printing {

namespace printer_command {
inline constexpr int initialise = 1;
inline constexpr int plain_pitch = 2;
inline constexpr int narrow_pitch = 3;
inline constexpr int narrowest_pitch = 4;
inline constexpr int bold_on = 5;
inline constexpr int bold_off = 6;
}

// The command that a layout begins with on paper of so many columns.
int pitch_command(const PageLayout& layout, int columns);

// Keeps the line and the column; who derives from it says where bytes and commands go.
class CharacterDestination : public Destination {
public:
    Result open(PrintSession& session) override;
    Result bound(PrintSession& session) final;
    Result begin_page(PrintSession& session) final;
    Result band(PrintSession& session, const PlacedBand& band) final;
    Result end_page(PrintSession& session) override;

protected:
    virtual Result put(char byte) = 0;
    virtual Result command(int /* number */) { return 0; }

    bool feeds_forms = false;  // a form feed takes it to the next sheet
    bool feeds_lines = false;  // by itself, after a carriage return

private:
    // After a failure they do nothing.
    void send(char byte);
    void send_command(int number);
    void write(char character);
    void end_line();
    void go_to(int to_line, int to_column);
    void cancel_to(int last);
    void run_stream(PrintSession& session, Module& module);
    void run_step(PrintSession& session, Module& module, std::string_view& rest);
    void write_text(std::string_view text);
    void place_text(std::string_view text, int from, int room, bool at_right);

    int lines = 0;
    int columns = 0;
    int line = 1;
    int column = 1;
    int blanks = 0;  // not sent yet: at the end of a line they would only pass the paper's edge
    bool initialised = false;
    Result failure;
};

// UTF-8; its lines end with a carriage return alone.
std::unique_ptr<Destination> text_destination(std::string path);

}
