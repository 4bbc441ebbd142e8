#pragma once

#include "generator/generatedfiles.h"

#include <QDialog>

class QCheckBox;
class QPushButton;

/// Asks whether a generated file may replace the one that is there.
class DialogOverwriteFiles : public QDialog
{
    Q_OBJECT

public:
    explicit DialogOverwriteFiles(const QString &filePath, QWidget *parent = nullptr);

    /// One Return then replaces no code that was written by hand.
    void setImplementationChecked(bool checked);
    /// Only for an accepted dialog: closing it is no answer.
    [[nodiscard]] OverwriteQuestion::Answer overwiteResult() const { return m_answer; }

private:
    void sltYesClicked();
    void sltYesToAllClicked();
    void sltNoClicked();
    void sltNoToAllClicked();
    void finish(OverwriteQuestion::Answer answer);
    void storeAnswer(OverwriteQuestion::Answer answer) const;

    QCheckBox *m_pImplementation;
    QCheckBox *m_pDontAskAgain;
    QPushButton *m_pYesToAll = nullptr;
    QPushButton *m_pNo = nullptr;
    OverwriteQuestion::Answer m_answer = OverwriteQuestion::Keep;
};

/// Lets the code generator ask with that dialog.
class OverwriteFilesQuestion final : public OverwriteQuestion
{
public:
    [[nodiscard]] int answer(const QString &fileName, bool implementation) override;
};
