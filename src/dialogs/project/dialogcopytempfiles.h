#pragma once

#include <QDialog>

class QCheckBox;

/// Lets the user replace older files by those that code generation did not bring to its output
/// folder.
class DialogCopyTempFiles : public QDialog
{
    Q_OBJECT

public:
    /// The work folder is that of the code generator.
    DialogCopyTempFiles(const QString &workFolder, const QString &outputFolder,
                        QWidget *parent = nullptr);

    void accept() override;

private:
    [[nodiscard]] QString moveFile(const QString &name) const;

    QString m_strWorkFolder;
    QString m_strOutputFolder;
    QList<QCheckBox *> m_lstFiles;
};
