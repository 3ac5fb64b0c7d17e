// What all panels of settings do: they know what is saved, say when something isn't, and ask before it is
// lost.
#pragma once

#include "norvo/prints/panel.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"

namespace norvo {

template <class Given> class SettingsPanel : public Panel<Given> {
public:
    Result run(const Given& wanted) final
    {
        const Result result = store(wanted);
        if (result.ok()) {
            start();
            this->set_text(MGetString(id("SSOK")));
        }
        return result;
    }

protected:
    virtual void load() = 0;  // fills the options
    // Only what differs from `saved`: others may have changed the rest meanwhile.
    virtual Result store(const Given& wanted) = 0;
    virtual void grey() { }

    // What stood there already is nobody's fault.
    bool is_outside(std::int32_t Given::*option, int least, int most) const
    {
        const std::int32_t value = this->options.*option;
        return value != saved.*option && (value < least || value > most);
    }

    Given saved;

private:
    void start() final
    {
        load();
        saved = this->options;
    }
    void rules() final
    {
        grey();
        if (this->changed(this->options))
            this->set_text(MGetString(id("SSNO")));
    }
    bool runs_unchanged() final { return false; }
    bool may_close() final { return this->options == saved || agreed(MGetString(id("SSLO")), "A&bbandona"); }
};

}
