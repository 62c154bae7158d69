; Installs the app for one user, or puts a newer version in the place of the one that is there:
;   makensis -DVERSION=1.2.3 -DFROM=folder -DTO=setup.exe installer.nsi
; With /S it asks nothing, and with --force-run it starts the app in the end, as updates want it.

!define PRODUCT "Tolvex ZOD"
!define UNINSTALL "Software\Microsoft\Windows\CurrentVersion\Uninstall\${PRODUCT}"

Target amd64-unicode
SetCompressor /SOLID lzma
RequestExecutionLevel user
; A file that cannot be written ends the installation: no half of a version may start.
AllowSkipFiles off
Name "${PRODUCT}"
OutFile "${TO}"
InstallDir "$LOCALAPPDATA\Programs\${PRODUCT}"
ShowInstDetails nevershow
Page instfiles
UninstPage uninstConfirm
UninstPage instfiles

!include "FileFunc.nsh"

!macro StartApp
  SetOutPath "$INSTDIR"
  ExecShell "open" "$INSTDIR\${PRODUCT}.cmd" "" SW_SHOWMINIMIZED
!macroend

Function BringBack
  IfFileExists "$INSTDIR.old\*.*" 0 +3
    RMDir /r "$INSTDIR"
    Rename "$INSTDIR.old" "$INSTDIR"
FunctionEnd

Function WaitForEnd
  ; The folder can be moved once nothing runs in it. The app closes by itself when it starts an update.
  StrCpy $0 0
  again:
    ClearErrors
    Rename "$INSTDIR" "$INSTDIR.old"
    IfErrors 0 moved
    IntOp $0 $0 + 1
    Sleep 500
    IntCmp $0 120 0 again
    MessageBox MB_RETRYCANCEL "Close ${PRODUCT}, and go on." /SD IDCANCEL IDRETRY again
    Abort
  moved:
FunctionEnd

Section
  SetOutPath "$TEMP"
  ; The uninstaller is written last: without it the installation was cut off, and the former version still works.
  IfFileExists "$INSTDIR\Uninstall.exe" 0 +3
    RMDir /r "$INSTDIR.old"
    Goto +2
    Call BringBack
  IfFileExists "$INSTDIR\*.*" 0 +2
    Call WaitForEnd

  SetOutPath "$INSTDIR"
  File /r "${FROM}/*.*"
  WriteUninstaller "$INSTDIR\Uninstall.exe"
  CreateShortCut "$SMPROGRAMS\${PRODUCT}.lnk" "$INSTDIR\${PRODUCT}.cmd" "" "" 0 SW_SHOWMINIMIZED
  WriteRegStr HKCU "${UNINSTALL}" "DisplayName" "${PRODUCT}"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayVersion" "${VERSION}"
  WriteRegStr HKCU "${UNINSTALL}" "UninstallString" '"$INSTDIR\Uninstall.exe"'
  RMDir /r "$INSTDIR.old"

  ${GetParameters} $1
  ClearErrors
  ${GetOptions} $1 "--force-run" $2
  IfErrors 0 start
  IfSilent done
  start:
    !insertmacro StartApp
  done:
SectionEnd

; A full disk, for example: the former version goes on.
Function .onInstFailed
  SetOutPath "$TEMP"
  Call BringBack
  ${GetParameters} $1
  ClearErrors
  ${GetOptions} $1 "--force-run" $2
  IfErrors nothing
    !insertmacro StartApp
  nothing:
FunctionEnd

; The user's data lie elsewhere, and stay.
Section "Uninstall"
  SetOutPath "$TEMP"
  RMDir /r "$INSTDIR"
  Delete "$SMPROGRAMS\${PRODUCT}.lnk"
  DeleteRegKey HKCU "${UNINSTALL}"
SectionEnd
