#pragma once
#include "velm/UILabel.h"

// The log on the screen: shows what is written from the moment it appears.
class LogField : public UILabel {
public:
    LogField();
    ~LogField() override;

    void addedToStage() override;
    void removedFromStage() override;

private:
    static void append(const std::string& line);
    static inline LogField* shown_ = nullptr;
};
