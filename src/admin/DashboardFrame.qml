import QtQuick
import Tavu.Admin
import Tavu.Ui

// The frame of a tab that shows a part of the dashboard's records.
TabFrame {
    required property DashboardSection section

    isKnown: section.isKnown
    isLoading: section.isLoading
    errorText: section.errorText
    onRetry: section.reload()
}
