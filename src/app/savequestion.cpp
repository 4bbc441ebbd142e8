/*
 * Asks one fixed question about unsaved edits, so that callers supply just the sentence on what
 * was modified and act on the answer they get back.
 */
#include "savequestion.h"

#include <QCoreApplication>

UserMessage::Answer askToSave(const QString &text)
{
    using enum UserMessage::Answer;
    return UserMessage{ .kind = UserMessage::Kind::Question,
                        .title = QCoreApplication::translate("SaveQuestion", "Save Changes"),
                        .text = text,
                        .informativeText = QCoreApplication::translate(
                            "SaveQuestion", "Do you want to save your changes?"),
                        .answers = { Save, Discard, Cancel },
                        .harmlessAnswer = Save }
        .show();
}
