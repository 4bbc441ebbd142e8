#pragma once

#include <QDialog>

/// Asks what becomes of a modified template file.
class DialogSaveChanges : public QDialog
{
    Q_OBJECT

public:
    enum class Answer { Save, Close, Cancel };

    explicit DialogSaveChanges(QWidget *parent = nullptr);

    [[nodiscard]] Answer answer() const { return m_eAnswer; }

private:
    void acceptWith(Answer answer);

    Answer m_eAnswer = Answer::Cancel;
};
