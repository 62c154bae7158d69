@pushd "%~dp0"
@call npm start || pause
