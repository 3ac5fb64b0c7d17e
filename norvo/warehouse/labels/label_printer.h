// A label printer at a serial port.
#pragma once

#include "kt4/devices/async_port.h"
#include "kt4/devices/serial_port.h"
#include "norvo/warehouse/labels/label_text.h"

#include <map>

namespace norvo {

struct LabelPrinterSetup {
    LabelLanguage language = LabelLanguage::ezpl;
    std::string device;  // empty: the machine has no such port
    std::string
        template_folder;  // its files "ez4", "ez4_evasione" and "compact200" replace the fixed layouts
};

// As the program's settings have them.
enum class LabelPrinterKind { none, pages, ezpl, epl2 };
LabelPrinterKind label_printer_kind();
// None while they name no label printer.
std::optional<LabelPrinterSetup> configured_label_printer();

// Its calls tell what goes wrong, and then answer false.
class LabelPrinter {
public:
    explicit LabelPrinter(LabelPrinterSetup setup);
    ~LabelPrinter();  // waits for the device

    bool open();
    bool print(const LabelJob& job);

private:
    Result open_port();
    Result send(std::string_view text);
    std::string template_path(const LabelJob& job) const;
    const std::optional<std::string>& template_at(const std::string& path);

    const LabelPrinterSetup setup;
    const LabelSettings settings = label_settings();
    // By path, once asked for; none: no such file
    std::map<std::string, std::optional<std::string>> templates;
    bool is_open = false;
    AsynSerialPort ezpl_port;
    SEExtPort epl2_port;
};

}
