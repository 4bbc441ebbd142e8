#pragma once

#include <QDialog>
#include <QMap>

class FileLocationFields;
class GrowingTable;

/// Chooses a documentation file, and the namespaces that the prefixes of its names stand for.
class DialogAddDocumentation : public QDialog
{
    Q_OBJECT

public:
    explicit DialogAddDocumentation(QWidget *parent = nullptr);

    /// Absolute and cleaned.
    [[nodiscard]] QString filename() const;
    /// Of the rows that are complete; the lower of two with one prefix holds.
    [[nodiscard]] QMap<QString, quint16> mappings() const;

    void accept() override;

private:
    void checkFilename();
    void sltDialogButtonClicked();

    FileLocationFields *m_pFile;
    GrowingTable *m_pMappings;
    QPushButton *m_pOk;
};
